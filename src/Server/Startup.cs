using System.Text.Json;

namespace Hopreel.Server;

/// <summary>What a game asks before or beside the login.</summary>
static class Startup
{
    static readonly string offersFile = Path.Combine(AppContext.BaseDirectory, "offers.json");

    /// <summary>Nobody can tell from a local address where a player is: "XX" is the country that nobody knows.</summary>
    public static object Whereabouts(Call call) => new Reply(null) { City = "", Country = "XX" };

    /// <summary>The newest build and the oldest that may still play. 0: any will do.</summary>
    public static object Versions(Call call) => new { android = 0, androidLeast = 0 };

    /// <summary>offers.json as it is now, without its comments.</summary>
    public static object Offers(Call call)
    {
        using var offers = JsonDocument.Parse(File.ReadAllText(offersFile), new() { CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true });
        return offers.RootElement.Clone();
    }

    /// <summary>What games report of themselves. Nobody here reads it, so it is not kept.</summary>
    public static object? Log(Call call) => null;
}
