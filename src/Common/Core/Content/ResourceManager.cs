using System.Text.Json;

namespace Hopreel.Common.Core.Content;

/// <summary>
/// What ships with the game: settings as JSON by their name, and texts by their file name, below the content folder's "settings".
/// Each is read once in a run and shared by all who ask, so clone one before changing it.
/// </summary>
public static class ResourceManager
{
    static readonly PerRun<Dictionary<(Type, string), object?>> cache = new(() => []);

    public static GeneralSettings GetGeneralSettings() => GetSettings<GeneralSettings>();

    public static GameSettings GetGameSettings() => GetNewestSettings<GameSettings>();

    public static CipherSettings GetCipherSettings() => GetSettings<CipherSettings>();

    public static CurrencySettings GetCurrencySettings() => GetSettings<CurrencySettings>();

    /// <summary>Settings that the game cannot do without: what their constructor sets stands in for a missing file.</summary>
    /// <param name="name">That of the type if not said.</param>
    public static T GetSettings<T>(string? name = null) where T : class, new()
    {
        name ??= typeof(T).Name;
        if (GetResource<T>(name) is { } found) return found;
        var usual = new T();
        cache.Value[(typeof(T), name)] = usual;
        return usual;
    }

    /// <summary>The same, with what newer content says anew. What that leaves out stays as it ships.</summary>
    public static T GetNewestSettings<T>() where T : class, new() => GetNewestSettings<T>(typeof(T).Name);

    /// <inheritdoc cref="GetNewestSettings{T}()"/>
    public static T GetNewestSettings<T>(string name) where T : class, new() =>
        (AssetBundlesLoader.HasInstance ? AssetBundlesLoader.Instance.GetChangedSettings<T>(name) : null) ?? GetSettings<T>(name);

    /// <summary>The asset of that name, or null with a line in the log.</summary>
    public static T? GetResource<T>(string path, string name = "") where T : class
    {
        if (name != "") path += "/" + name;
        if (cache.Value.TryGetValue((typeof(T), path), out var known)) return (T?)known;
        var found = Load<T>(path);
        cache.Value[(typeof(T), path)] = found;
        return found;
    }

    internal static string FileName<T>(string path) => typeof(T) == typeof(string) ? path : path + ".json";

    /// <summary>What a file says, or null. Whoever edited it by hand can read in the log where it is wrong.</summary>
    internal static T? Read<T>(string file, Func<string> readText) where T : class
    {
        try
        {
            string text = readText();
            return typeof(T) == typeof(string) ? (T)(object)text : FieldJson.ReadWhatFits<T>(text, Complain, knowsAllNames: true);
        }
        catch (JsonException e) { App.Log.Error($"{file} is not read: line {e.LineNumber + 1} is wrong, or the one before it. {e.Message}"); }
        catch (Exception e) { App.Log.Error(file, e); }
        return null;

        void Complain(string wrong) => App.Log.Warn($"{file}: this is not understood and does not count: {wrong}");
    }

    static T? Load<T>(string path) where T : class
    {
        string file = Path.Combine(App.Current.Settings.ContentFolder, "settings", FileName<T>(path));
        return Read<T>(file, () => File.ReadAllText(file));
    }
}
