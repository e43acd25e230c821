using Hopreel.Common.Ui.Map;

namespace Hopreel.Game.Seasonal.Pass;

/// <summary>A season's picture in its frame: a corner of the fair, where something falls from the sky.</summary>
sealed class SeasonPicture : SceneObject
{
    /// <summary>The size that scenes are made for.</summary>
    public const float FullWidth = 974, FullHeight = 420;

    const float Edge = 14, Corners = 40;

    readonly SceneObject scene = new("Scene") { Anchor = Anchor.Fill, Width = -2 * Edge, Height = -2 * Edge, ClipRadius = Corners };

    public SeasonPicture(float width = FullWidth)
    {
        (Width, Height) = (width, width / FullWidth * FullHeight);
        Add(scene, new Image("pass/frame") { Anchor = Anchor.Fill });
    }

    public void Show(PassSeason season)
    {
        scene.DestroyChildren();
        scene.Add(new Fairground(season.scene)).Scale = Width / FullWidth;
        if (season.falls != "") scene.Add(Sparkle.Falling(season.falls, season.fallsPerSecond)).Y = Height / 2;
    }
}
