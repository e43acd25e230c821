namespace Hopreel.Server;

/// <summary>Requests that clients send before the login or independently of it.</summary>
static class Startup
{
    /// <summary>
    /// Returns an empty city and country, because the client sends only its address in the local network, which does not tell where the player is.
    /// </summary>
    public static object Location(Call call) => new Reply(null) { City = "", Country = "" };

    /// <summary>Accepts the clients' log messages and discards them, because nobody reads them.</summary>
    public static object? Log(Call call) => null;
}
