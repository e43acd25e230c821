using Hopreel.Common.Ui.Map;

namespace Hopreel.Game.Seasonal.Pass;

/// <summary>The framed picture of a season: a corner of the fair (the map), with something falling from the sky, such as snow.</summary>
sealed class SeasonPicture : SceneObject
{
    /// <summary>The width that the scenes in the settings are made for. In a narrower picture, the scene is scaled down.</summary>
    public const float FullWidth = 974;

    /// <summary>The height that belongs to <see cref="FullWidth"/>.</summary>
    public const float FullHeight = 420;

    const float Edge = 14,
        Corners = 40;

    readonly SceneObject scene = new("Scene")
    {
        Anchor = Anchor.Fill,
        Width = -2 * Edge,
        Height = -2 * Edge,
        ClipRadius = Corners,
    };

    public SeasonPicture(float width = FullWidth)
    {
        (Width, Height) = (width, width / FullWidth * FullHeight);
        Add(scene, new Image("pass/frame") { Anchor = Anchor.Fill });
    }

    public void Show(PassSeason season)
    {
        scene.DestroyChildren();
        scene.Add(new Fairground(season.scene)).Scale = Width / FullWidth;
        if (season.falls != "")
            scene.Add(Sparkle.Falling(season.falls, season.fallsPerSecond)).Y = Height / 2;
    }
}
