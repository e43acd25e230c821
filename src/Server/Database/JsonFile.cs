using System.Text.Json;

namespace Hopreel.Server.Database;

/// <summary>
/// A JSON file that comes with the server. It is read again whenever it has changed, so the server need not be restarted. While the file contains a mistake or
/// cannot be read, its last valid version stays in use.
/// </summary>
public sealed class JsonFile<T>(string name)
{
    static readonly JsonSerializerOptions json = new(JsonSerializerDefaults.Web)
    {
        ReadCommentHandling = JsonCommentHandling.Skip,
        AllowTrailingCommas = true,
        RespectNullableAnnotations = true,
        RespectRequiredConstructorParameters = true,
    };

    readonly string path = Path.Combine(AppContext.BaseDirectory, name);
    Cached? cached;
    string? problem;

    /// <summary>Returns the content. Rejects the request if there has been no valid version since the server started.</summary>
    /// <param name="log">Receives each problem once, although every request tries to read the file again.</param>
    public T Read(Action<string> log)
    {
        try
        {
            var written = File.GetLastWriteTimeUtc(path);
            if (cached?.Written != written)
                cached = new(written, JsonSerializer.Deserialize<T>(File.ReadAllText(path), json)!);
            problem = null;
        }
        catch (Exception e) when (e is JsonException or IOException or UnauthorizedAccessException)
        {
            if (e.Message != problem)
                log($"{name} cannot be read, so the server {(cached == null ? "does without it" : "still uses its last version")}. {e.Message}");
            problem = e.Message;
        }
        return (cached ?? throw new Refusal($"{name} cannot be read")).Content;
    }

    /// <summary>Like <see cref="Read"/>, but returns a default if there has been no valid version since the server started.</summary>
    public T ReadOr(T usual, Action<string> log)
    {
        try
        {
            return Read(log);
        }
        catch (Refusal)
        {
            return usual;
        }
    }

    sealed record Cached(DateTime Written, T Content);
}
