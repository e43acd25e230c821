namespace Hopreel.Game.Seasonal.Pass;

/// <summary>How the season pass looks in one season: a row of content/settings/PassSeasons.json, or of the same file in a content bundle.</summary>
public sealed class PassSeason
{
    /// <summary>The months of this season in every year, 1 to 12. Seasons without months take turns in all months that no other season names.</summary>
    public int[] months = [];

    /// <summary>Text key of the season's name. The text with the key <c>NAME.Text</c> invites the player when the season begins.</summary>
    public string name = "";

    /// <summary>The pictures of the season's scene, as in MapLayers.json. Positions count from its middle.</summary>
    public List<PlacedPicture> scene = [];

    /// <summary>The picture of what falls in the scene, such as snow, and how much of it falls each second. Empty for nothing.</summary>
    public string falls = "";

    /// <inheritdoc cref="falls"/>
    public float fallsPerSecond = 5;

    /// <summary>The picture of the character that travels along the steps.</summary>
    public string traveller = "";

    /// <summary>The colours of the paper behind the steps and of the road between them, as #rrggbb.</summary>
    public string paper = "#ffffff",
        road = "#ffc52e";

    /// <summary>The names of all pictures that the season needs.</summary>
    public IEnumerable<string> Pictures =>
        scene.Where(picture => !picture.rig).Select(picture => picture.name).Append(falls).Append(traveller).Where(name => name != "");

    /// <summary>The season of the current month.</summary>
    public static PassSeason Current => GetSeasonAt(GameServerTimer.GetServerTime());

    public static PassSeason GetSeasonAt(int time)
    {
        const string file = "PassSeasons";
        var newer = AssetBundlesLoader.Instance.GetAllSettings<List<PassSeason>>(file).SelectMany(seasons => seasons);
        PassSeason[] all = [.. newer, .. ResourceManager.GetSettings<List<PassSeason>>(file)];
        var date = DateTimeUtils.UnixTimeToDateTime(time);
        if (Array.Find(all, season => season.months.Contains(date.Month)) is { } own)
            return own;
        PassSeason[] others = [.. all.Where(season => season.months.Length == 0)];
        return others.Length == 0 ? new() : others[(date.Year * 12 + date.Month) % others.Length];
    }
}
