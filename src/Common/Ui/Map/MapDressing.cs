using Hopreel.Common.Ui.Map.Habits;

namespace Hopreel.Common.Ui.Map;

/// <summary>What the fair wears in a season: the settings MapDressing of a content bundle.</summary>
public sealed class MapDressing
{
    /// <summary>That of this month, if one has come.</summary>
    public static MapDressing? Current =>
        AssetBundlesLoader.Instance.GetAllSettings<MapDressing>("MapDressing").FirstOrDefault(dressing => dressing.months.Contains(App.Clock.WallClock.Month));

    /// <summary>1 to 12, each year.</summary>
    public int[] months = [];

    /// <summary>The picture of what falls from the sky, such as a snowflake, and how many fall each second.</summary>
    public string falls = "";

    /// <inheritdoc cref="falls"/>
    public float fallsPerSecond = 5;

    public Ornament[] pictures = [];

    /// <summary>What lies on the picture of the loading window.</summary>
    public Ornament[] loading = [];
}

/// <summary>A picture that sits on one of the map's own, and moves with it.</summary>
public sealed class Ornament : PlacedPicture
{
    /// <summary>The picture below, or one that is called alike at another fair. x and y count from its middle.</summary>
    public string on = "";

    /// <summary>Null where there is nothing below it.</summary>
    /// <param name="scene">The pictures that it may sit on, each in a holder of its name.</param>
    public SceneObject? PutOn(SceneObject scene)
    {
        // What is called alike stands for the same thing at every fair: the great tent by the sea wears what the one at home does.
        var below = scene.Children.FirstOrDefault(child => Path.GetFileName(child.Name) == Path.GetFileName(on));
        return below?.Children[0].Add(new SceneObject(name) { X = x, Y = y, Scale = scale, Children = [MapHabits.Build(this)] });
    }
}
