using Hopreel.Common.Ui.Map.Habits;

namespace Hopreel.Common.Ui.Map;

/// <summary>The decoration of the fair (the map) for a season, from the settings file MapDressing of a content bundle.</summary>
public sealed class MapDressing
{
    /// <summary>The decoration for this month. Null if no loaded bundle has one.</summary>
    public static MapDressing? Current =>
        AssetBundlesLoader.Instance.GetAllSettings<MapDressing>("MapDressing").FirstOrDefault(dressing => dressing.months.Contains(App.Clock.WallClock.Month));

    /// <summary>The months in which this decoration is shown every year, as numbers from 1 to 12.</summary>
    public int[] months = [];

    /// <summary>The picture that falls from the sky, such as a snowflake; "" for none.</summary>
    public string falls = "";

    /// <summary>How many copies of the picture <see cref="falls"/> start to fall per second.</summary>
    public float fallsPerSecond = 5;

    public Ornament[] pictures = [];

    /// <summary>Ornaments for the picture of the loading window.</summary>
    public Ornament[] loading = [];
}

/// <summary>A picture that sits on another picture, on the map or in the loading window, and moves with it.</summary>
public sealed class Ornament : PlacedPicture
{
    /// <summary>
    /// Name of the picture that the ornament sits on, see <see cref="IsFor"/>. x and y are measured from the middle of that picture.
    /// </summary>
    public string on = "";

    /// <summary>
    /// Whether the ornament sits on this picture. Compares only the file names, because pictures with the same file name show the same thing at different
    /// fairs. For example, the great tent by the sea gets the ornaments of the first fair's great tent.
    /// </summary>
    public bool IsFor(string picture) => Path.GetFileName(picture) == Path.GetFileName(on);

    /// <summary>Adds the ornament to its picture. Returns null if the scene does not have that picture.</summary>
    /// <param name="scene">Its children have the names of the pictures that ornaments can sit on, and contain these pictures.</param>
    public SceneObject? PutOn(SceneObject scene) =>
        scene
            .Children.FirstOrDefault(child => IsFor(child.Name))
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
