namespace Hopreel.Common.Ui.Map.Travel;

/// <summary>A fair: what stands there and what passes by, and what it takes to get there.</summary>
public sealed class AreaData
{
    /// <summary>Where the machine stands. No fair is without it.</summary>
    public const string Booth = "world/booth";

    /// <summary>The stars that open it.</summary>
    public int starNeeded;

    /// <summary>The picture that stands for it where one is not there.</summary>
    public string icon = "icons/tent";

    /// <summary>The settings that list its pictures, from back to front.</summary>
    public string layers = "MapLayers";

    /// <summary>What passes over it now and then.</summary>
    public Sight[] sights = [];

    /// <summary>The picture of what falls from its sky, such as snow, and how much of it each second.</summary>
    public string falls = "";

    /// <inheritdoc cref="falls"/>
    public float fallsPerSecond = 5;

    /// <summary>How many light up near the ground each second.</summary>
    public float fireflies;

    /// <summary>What is heard around it; "" for silence.</summary>
    public string sound = "evening";

    /// <summary>The pack of gifts that waits for who comes for the first time.</summary>
    public string chest = "";

    /// <summary>The key of its name, by which it is known.</summary>
    public string Name { get; internal set; } = "";

    public List<PlacedPicture> Layers =>
        AssetBundlesLoader.Instance.GetAllSettings<List<PlacedPicture>>(layers).FirstOrDefault() ?? ResourceManager.GetSettings<List<PlacedPicture>>(layers);

    /// <summary>With what the season puts on them.</summary>
    public IEnumerable<string> Pictures => Layers.Concat(MapDressing.Current?.pictures ?? []).Where(picture => !picture.rig).Select(picture => picture.name).Distinct();
}
