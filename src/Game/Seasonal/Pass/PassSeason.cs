using SkiaSharp;

namespace Hopreel.Game.Seasonal.Pass;

/// <summary>How the season pass looks in one season: a row of content/settings/PassSeasons.json, or of the same file in a content bundle.</summary>
public sealed class PassSeason
{
    /// <summary>
    /// The months of every year in which this season is used, 1 to 12. Seasons without months take turns in all months that no other season uses.
    /// </summary>
    public int[] months = [];

    /// <summary>
    /// Text key of the season's name. The same key with <c>.Text</c> at its end gives the text that invites the player when the season begins.
    /// </summary>
    public string name = "";

    /// <summary>The pictures of the season's scene, in the format of MapLayers.json. Positions are relative to the middle of the scene.</summary>
    public List<PlacedPicture> scene = [];

    /// <summary>Name of the picture that falls from the sky in the scene, such as a snowflake. Empty if nothing falls.</summary>
    public string falls = "";

    /// <summary>How many pictures of <see cref="falls"/> appear each second.</summary>
    public float fallsPerSecond = 5;

    /// <summary>The picture of the character that travels along the steps.</summary>
    public string traveller = "";

    /// <summary>Colour of the paper behind the steps.</summary>
    public SKColor paper = SKColors.White;

    /// <summary>Colour of the road between the steps.</summary>
    public SKColor road = new(0xffffc52e);

    /// <summary>The names of all pictures that the season needs, except those of its characters' rigs.</summary>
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
