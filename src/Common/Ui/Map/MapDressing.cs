using Hopreel.Common.Ui.Map.Habits;

namespace Hopreel.Common.Ui.Map;

/// <summary>The fair's decoration for a season: the settings MapDressing of a content bundle.</summary>
public sealed class MapDressing
{
    /// <summary>The decoration for this month. Null if no loaded bundle has one.</summary>
    public static MapDressing? Current =>
        AssetBundlesLoader.Instance.GetAllSettings<MapDressing>("MapDressing").FirstOrDefault(dressing => dressing.months.Contains(App.Clock.WallClock.Month));

    /// <summary>The months in which it is shown every year, 1 to 12.</summary>
    public int[] months = [];

    /// <summary>The picture of what falls from the sky, such as a snowflake, and how many fall per second. "" for nothing.</summary>
    public string falls = "";

    /// <inheritdoc cref="falls"/>
    public float fallsPerSecond = 5;

    public Ornament[] pictures = [];

    /// <summary>Ornaments for the picture of the loading window.</summary>
    public Ornament[] loading = [];
}

/// <summary>A picture that sits on one of the map's pictures and moves with it.</summary>
public sealed class Ornament : PlacedPicture
{
    /// <summary>
    /// Name of the picture that it sits on. At other fairs it sits on the picture with the same file name. x and y are measured from that picture's
    /// middle.
    /// </summary>
    public string on = "";

    /// <summary>Adds the ornament to its picture. Returns null if the scene does not have that picture.</summary>
    /// <param name="scene">Its children hold the possible pictures, and have their names.</param>
    public SceneObject? PutOn(SceneObject scene)
    {
        // Pictures with the same file name are the same thing at different fairs. So the great tent by the sea gets the ornaments of the first fair's
        // great tent.
        var below = scene.Children.FirstOrDefault(child => Path.GetFileName(child.Name) == Path.GetFileName(on));
        return below
            ?.Children[0]
            .Add(
                new SceneObject(name)
                {
                    X = x,
                    Y = y,
                    Scale = scale,
                    Children = [MapHabits.Build(this)],
                }
            );
    }
}
