namespace Hopreel.Server;

/// <summary>Requests that games send before the login or independently of it.</summary>
static class Startup
{
    /// <summary>Always answers with an empty city and country: the game sends its address in the local network, which does not tell its location.</summary>
    public static object Location(Call call) => new Reply(null) { City = "", Country = "" };

    /// <summary>Accepts what games report about themselves, and drops it, as nobody reads it.</summary>
    public static object? Log(Call call) => null;
}
