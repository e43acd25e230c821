namespace Hopreel.Server;

/// <summary>What a game asks before or beside the login.</summary>
static class Startup
{
    /// <summary>Nobody can tell from a local address where a player is.</summary>
    public static object Whereabouts(Call call) => new Reply(null) { City = "", Country = "" };

    /// <summary>What games report of themselves. Nobody here reads it, so it is not kept.</summary>
    public static object? Log(Call call) => null;
}
