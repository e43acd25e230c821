namespace Hopreel.Common.Ui.Map.Travel;

/// <summary>A fair, which is one of the game's maps: its scenery and sounds, what passes over it, and how many stars open it.</summary>
public sealed class AreaData
{
    /// <summary>The picture of the slot machine's booth. Every fair must have it.</summary>
    public const string Booth = "world/booth";

    /// <summary>How many stars open the fair.</summary>
    public int starNeeded;

    /// <summary>The picture that stands for the fair elsewhere, for example in the list of fairs.</summary>
    public string icon = "icons/tent";

    /// <summary>Name of the settings file that lists the fair's pictures, from back to front.</summary>
    public string layers = "MapLayers";

    /// <summary>What passes over the fair now and then, such as birds.</summary>
    public Sight[] sights = [];

    /// <summary>The picture that falls from the sky, such as a snowflake; "" for none.</summary>
    public string falls = "";

    /// <summary>How many copies of the picture <see cref="falls"/> start to fall per second.</summary>
    public float fallsPerSecond = 5;

    /// <summary>How many fireflies appear near the ground per second.</summary>
    public float fireflies;

    /// <summary>The ambient sound; "" for silence.</summary>
    public string sound = "evening";

    /// <summary>Name of the pack of gifts that the player gets at their first visit; "" for none.</summary>
    public string chest = "";

    /// <summary>Key of the fair's name in the language file. The saved game refers to the fair by this key.</summary>
    public string Name { get; internal set; } = "";

    public List<PlacedPicture> Layers =>
        AssetBundlesLoader.Instance.GetAllSettings<List<PlacedPicture>>(layers).FirstOrDefault() ?? ResourceManager.GetSettings<List<PlacedPicture>>(layers);

    /// <summary>The pictures in the fair's layers and the season's ornaments, without the characters.</summary>
    public IEnumerable<string> Pictures =>
        Layers.Concat(MapDressing.Current?.pictures ?? []).Where(picture => !picture.rig).Select(picture => picture.name).Distinct();
}
