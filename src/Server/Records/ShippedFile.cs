using System.Text.Json;

namespace Hopreel.Server.Records;

/// <summary>A JSON file that comes with the server. It is read again whenever it has changed, so the server need not be restarted.</summary>
sealed class ShippedFile<T>(string name)
{
    static readonly JsonSerializerOptions json = new(JsonSerializerDefaults.Web) { ReadCommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true };

    readonly string path = Path.Combine(AppContext.BaseDirectory, name);
    Known? known;

    public T Content
    {
        get
        {
            var written = File.GetLastWriteTimeUtc(path);
            if (known is not { } last || last.Written != written) known = last = new(written, JsonSerializer.Deserialize<T>(File.ReadAllText(path), json)!);
            return last.Content;
        }
    }

    sealed record Known(DateTime Written, T Content);
}
