using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Map.Habits;
using SkiaSharp;

namespace Hopreel.Common.Ui.Map;

/// <summary>A fairground: layers that sway a little as if one stood there, and what moves by itself.</summary>
public sealed class Fairground : SceneObject
{
    /// <summary>How far the nearest layer sways, and the seconds of a sway there and back.</summary>
    const float Reach = 16, SwaySeconds = 19;

    const float DriftInFront = .9f;

    /// <summary>In which each thing changes for the season before the player's eyes.</summary>
    const float SeasonSeconds = 2.6f;

    readonly List<(SceneObject Object, Vector2 Home, float Drift)> layers = [];

    /// <param name="pictures">Those of the fair at dusk, if not said.</param>
    public Fairground(IEnumerable<PlacedPicture>? pictures = null)
    {
        Anchor = Anchor.Fill;
        foreach (var picture in pictures ?? MapLayers)
        {
            // The sway moves a holder, so that the picture is free to move by itself.
            var holder = new SceneObject(picture.name) { X = picture.x, Y = picture.y, Scale = picture.scale, MovesInSteps = true };
            holder.Add(MapHabits.Build(picture));
            layers.Add((Add(holder), holder.Position, picture.drift));
        }
        AddComponent(new Dressing(season => season.pictures, () => UIGameWindow.IsWatched ? SeasonSeconds : 0));
    }

    /// <summary>All that it shows, from back to front: the holder called like its picture, its place without the sway, and its part of that.</summary>
    public IReadOnlyList<(SceneObject Object, Vector2 Home, float Drift)> Layers => layers;

    /// <summary>How far the nearest layer has swayed by now.</summary>
    public Vector2 Sway { get; private set; }

    /// <summary>What is there without the fair.</summary>
    public static IEnumerable<PlacedPicture> Land => MapLayers.Where(picture => picture.drift < .3f || picture.name is "world/ground" or "world/grass");

    static List<PlacedPicture> MapLayers => ResourceManager.GetSettings<List<PlacedPicture>>("MapLayers");

    /// <summary>Puts something in front of all that it shows.</summary>
    public void Stand(SceneObject thing) => layers.Add((Add(thing), thing.Position, DriftInFront));

    // Where the processor draws, a third of its work would be what nobody sees behind a window.
    protected override void DrawChildren(Painter painter)
    {
        bool isBehind = this == App.Scenes.Current && painter.Canvas.Context == null && !painter.IsStill;
        if (isBehind && UIMainController.Instance.Hidden is { } hidden) painter.Canvas.ClipRect(hidden, SKClipOperation.Difference);
        base.DrawChildren(painter);
    }

    protected override void OnUpdate()
    {
        double turn = App.Clock.Now * Math.Tau / SwaySeconds;
        Sway = new Vector2((float)Math.Sin(turn), (float)Math.Sin(turn * 2) * .25f) * Reach;
        foreach (var (layer, home, drift) in layers) layer.Position = home + Sway * drift;
    }
}
