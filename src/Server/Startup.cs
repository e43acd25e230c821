namespace Hopreel.Server;

/// <summary>What a game asks before or beside the login.</summary>
static class Startup
{
    /// <summary>Nobody can tell from a local address where a player is: "XX" is the country that nobody knows.</summary>
    public static object Whereabouts(Call call) => new Reply(null) { City = "", Country = "XX" };

    /// <summary>The newest build and the oldest that may still play. 0: any will do.</summary>
    public static object Versions(Call call) => new { android = 0, androidLeast = 0 };

    public static object Offers(Call call) => new { segments = Array.Empty<object>(), list = Array.Empty<object>() };

    /// <summary>What games report of themselves. Nobody here reads it, so it is not kept.</summary>
    public static object? Log(Call call) => null;
}
