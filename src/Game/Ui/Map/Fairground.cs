namespace Hopreel.Game.Ui.Map;

/// <summary>The fairground at dusk: layers that sway a little as if one stood there, and what moves by itself.</summary>
public sealed class Fairground : SceneObject
{
    /// <summary>How far the nearest layer sways, and the seconds of a sway there and back.</summary>
    const float Reach = 16, SwaySeconds = 19;

    /// <summary>What some pictures do, by the beginning of their names.</summary>
    static readonly (string Name, Func<Component> Habit)[] habits =
    [
        ("world/ferris-wheel", () => new Turning(-7)),
        ("world/flag", () => new Waving()),
        ("world/lamp-glow", () => new Flickering()),
        ("world/cloud", () => new Wandering()),
        ("world/balloons", () => new Bobbing { Reach = 9, Seconds = 5 }),
        ("world/air-balloon", () => new Bobbing { Reach = 26, Seconds = 14 }),
        ("world/balloons", () => new Springy("balloons", () => Sparkle.StarBurst(8)) { SpillY = 60, Word = "Map.Balloons" }),
        ("world/air-balloon", () => new Springy("air-balloon", () => Sparkle.StarBurst(8)) { Word = "Map.AirBalloon" }),
        ("world/moon", () => new Springy("moon", () => Sparkle.StarBurst(12)) { Word = "Map.Moon" }),
        ("world/popcorn-stand", () => new Springy("popcorn", Sparkle.Popcorn) { SpillY = 40, Word = "Map.Popcorn" }),
        ("world/popcorn-stand", () => new Throwing("world/popcorn")),
        ("world/balloons", () => new Swelling()),
        ("world/candy-cart", () => new Springy("candy", () => Sparkle.CandySplash(16)) { SpillY = 20, Word = "Map.Candy" }),
        ("icons/gift", () => new Springy("chestjump", () => Sparkle.StarBurst(8)) { SpillY = 40 }),
        ("rabbit", () => new Lively("rabbitClick", "hidden", "peek")),
        ("rabbit", () => new Chatty()),
        ("bear", () => new Lively("bear", "idle", "wave")),
    ];

    readonly List<(SceneObject Object, Vector2 Home, float Drift)> layers = [];

    /// <param name="pictures">Those of the map, if not said.</param>
    public Fairground(IEnumerable<PlacedPicture>? pictures = null)
    {
        Anchor = Anchor.Fill;
        foreach (var picture in pictures ?? MapLayers)
        {
            // The sway moves a holder, so that the picture is free to move by itself.
            var holder = new SceneObject(picture.name) { X = picture.x, Y = picture.y, Scale = picture.scale };
            SceneObject shown = picture.rig ? new Skeleton(picture.name) : new Image(picture.name);
            foreach (var (name, habit) in habits)
                if (picture.name.StartsWith(name)) shown.AddComponent(habit());
            holder.Add(shown);
            layers.Add((Add(holder), holder.Position, picture.drift));
        }
        AddComponent(new Dressing(season => season.pictures));
    }

    /// <summary>What is there without the fair.</summary>
    public static IEnumerable<PlacedPicture> Land => MapLayers.Where(picture => picture.drift < .3f || picture.name is "world/ground" or "world/grass");

    static List<PlacedPicture> MapLayers => ResourceManager.GetSettings<List<PlacedPicture>>("MapLayers");

    protected override void OnUpdate()
    {
        double turn = App.Clock.Now * Math.Tau / SwaySeconds;
        var sway = new Vector2((float)Math.Sin(turn), (float)Math.Sin(turn * 2) * .25f) * Reach;
        foreach (var (layer, home, drift) in layers) layer.Position = home + sway * drift;
    }
}
