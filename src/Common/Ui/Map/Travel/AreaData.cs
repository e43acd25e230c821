namespace Hopreel.Common.Ui.Map.Travel;

/// <summary>A fair: its scenery and sounds, what passes over it, and the stars that open it.</summary>
public sealed class AreaData
{
    /// <summary>The picture of the slot machine's booth. Every fair must have it.</summary>
    public const string Booth = "world/booth";

    /// <summary>How many stars open the fair.</summary>
    public int starNeeded;

    /// <summary>The picture that stands for the fair elsewhere, for example in the list of fairs.</summary>
    public string icon = "icons/tent";

    /// <summary>Name of the settings file that lists its pictures, from back to front.</summary>
    public string layers = "MapLayers";

    /// <summary>What passes over it now and then.</summary>
    public Sight[] sights = [];

    /// <summary>The picture of what falls from the sky, such as a snowflake, and how many fall per second. "" for nothing.</summary>
    public string falls = "";

    /// <inheritdoc cref="falls"/>
    public float fallsPerSecond = 5;

    /// <summary>How many fireflies appear near the ground per second.</summary>
    public float fireflies;

    /// <summary>The ambient sound; "" for silence.</summary>
    public string sound = "evening";

    /// <summary>The pack of gifts for the player's first visit; "" for none.</summary>
    public string chest = "";

    /// <summary>Key of the fair's name in the language file. The save refers to the fair by it.</summary>
    public string Name { get; internal set; } = "";

    public List<PlacedPicture> Layers =>
        AssetBundlesLoader.Instance.GetAllSettings<List<PlacedPicture>>(layers).FirstOrDefault() ?? ResourceManager.GetSettings<List<PlacedPicture>>(layers);

    /// <summary>The pictures that the fair needs, including the season's ornaments.</summary>
    public IEnumerable<string> Pictures =>
        Layers.Concat(MapDressing.Current?.pictures ?? []).Where(picture => !picture.rig).Select(picture => picture.name).Distinct();
}
