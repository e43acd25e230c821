using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Map.Habits;
using SkiaSharp;

namespace Hopreel.Common.Ui.Map;

/// <summary>
/// The scenery of a fair (a map). It consists of layers that sway a little, as if the player stood in front of them, with things that move by themselves.
/// </summary>
public sealed class Fairground : SceneObject
{
    /// <summary>How far the nearest layer sways to each side.</summary>
    const float Reach = 16;

    /// <summary>Seconds in which the scenery sways to both sides and back.</summary>
    const float SwaySeconds = 19;

    const float DriftInFront = .9f;

    /// <summary>Seconds in which a seasonal ornament fades in while the player is looking.</summary>
    const float SeasonSeconds = 2.6f;

    readonly List<(SceneObject Object, Vector2 Home, float Drift)> layers = [];

    /// <param name="pictures">The layers from back to front. By default those of the first fair.</param>
    public Fairground(IEnumerable<PlacedPicture>? pictures = null)
    {
        Anchor = Anchor.Fill;
        foreach (var picture in pictures ?? MapLayers)
        {
            // The sway moves a parent object, so that the picture can have a motion of its own.
            var holder = new SceneObject(picture.name)
            {
                X = picture.x,
                Y = picture.y,
                Scale = picture.scale,
                SnapsToQuarterPixels = true,
            };
            holder.Add(MapHabits.Build(picture));
            layers.Add((Add(holder), holder.Position, picture.drift));
        }
        AddComponent(new SeasonalOrnaments(season => season.pictures, () => UIGameWindow.IsMapVisible ? SeasonSeconds : 0));
    }

    /// <summary>
    /// All layers from back to front. Object has the name of the layer's picture, Home is the layer's position without the sway, and Drift is its share of the
    /// sway.
    /// </summary>
    public IReadOnlyList<(SceneObject Object, Vector2 Home, float Drift)> Layers => layers;

    /// <summary>How far the nearest layer is swayed at the moment.</summary>
    public Vector2 Sway { get; private set; }

    /// <summary>The landscape of the first fair, without the tents and everything else that stands on the ground.</summary>
    public static IEnumerable<PlacedPicture> Landscape => MapLayers.Where(picture => picture.drift < .3f || picture.name is "world/ground" or "world/grass");

    static List<PlacedPicture> MapLayers => ResourceManager.GetSettings<List<PlacedPicture>>("MapLayers");

    /// <summary>Adds an object in front of all layers, which sways with them.</summary>
    public void AddInFront(SceneObject thing) => layers.Add((Add(thing), thing.Position, DriftInFront));

    // Without a graphics card, leaves out the part of the map that a window hides, because that saves the processor a third of its work.
    protected override void DrawChildren(Painter painter)
    {
        bool isBehind = this == App.Scenes.Current && painter.Canvas.Context == null && !painter.DrawsOnce;
        if (isBehind && UIMainController.Instance.HiddenArea is { } hidden)
            painter.Canvas.ClipRect(hidden, SKClipOperation.Difference);
        base.DrawChildren(painter);
    }

    protected override void OnUpdate()
    {
        double turn = App.Clock.Now * Math.Tau / SwaySeconds;
        Sway = new Vector2((float)Math.Sin(turn), (float)Math.Sin(turn * 2) * .25f) * Reach;
        foreach (var (layer, home, drift) in layers)
            layer.Position = home + Sway * drift;
    }
}
