namespace Hopreel.Game.Seasonal.Pass;

/// <summary>How the pass looks in a season: a row of content/settings/PassSeasons.json, or of newer content.</summary>
public sealed class PassSeason
{
    /// <summary>1 to 12, each year. Those without months take turns in all others.</summary>
    public int[] months = [];

    /// <summary>The key of its name. KEY.Text invites the player at its beginning.</summary>
    public string name = "";

    /// <summary>What its picture shows, as in MapLayers.json, from its middle.</summary>
    public List<PlacedPicture> scene = [];

    /// <summary>The picture of what falls there, such as snow, and how much of it each second.</summary>
    public string falls = "";

    /// <inheritdoc cref="falls"/>
    public float fallsPerSecond = 5;

    /// <summary>The picture of who travels along the steps.</summary>
    public string traveller = "";

    /// <summary>The colours of the paper that the steps stand on, and of the road between them: #rrggbb.</summary>
    public string paper = "#ffffff", road = "#ffc52e";

    /// <summary>All that is drawn for it alone.</summary>
    public IEnumerable<string> Pictures => scene.Where(picture => !picture.rig).Select(picture => picture.name).Append(falls).Append(traveller).Where(name => name != "");

    /// <summary>That of the running month.</summary>
    public static PassSeason Current => At(GameServerTimer.GetServerTime());

    public static PassSeason At(int time)
    {
        const string file = "PassSeasons";
        var newer = AssetBundlesLoader.Instance.GetAllSettings<List<PassSeason>>(file).SelectMany(seasons => seasons);
        PassSeason[] all = [.. newer, .. ResourceManager.GetSettings<List<PassSeason>>(file)];
        var date = DateTimeUtils.UnixTimeToDateTime(time);
        if (Array.Find(all, season => season.months.Contains(date.Month)) is { } own) return own;
        PassSeason[] others = [.. all.Where(season => season.months.Length == 0)];
        return others.Length == 0 ? new() : others[(date.Year * 12 + date.Month) % others.Length];
    }
}
