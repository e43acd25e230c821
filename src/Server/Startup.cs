using System.Text.Json;

namespace Hopreel.Server;

/// <summary>What a game asks before or beside the login.</summary>
static class Startup
{
    /// <summary>Nobody can tell from a local address where a player is.</summary>
    public static object Whereabouts(Call call) => new Reply(null) { City = "", Country = "" };

    /// <summary>A file beside the program as it is now, without its comments.</summary>
    public static object ReadFile(string name)
    {
        string text = File.ReadAllText(Path.Combine(AppContext.BaseDirectory, name));
        using var json = JsonDocument.Parse(text, new() { CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true });
        return json.RootElement.Clone();
    }

    /// <summary>What games report of themselves. Nobody here reads it, so it is not kept.</summary>
    public static object? Log(Call call) => null;
}
