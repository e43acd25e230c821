using System.Text.Json;

namespace Hopreel.Common.Core.Content;

/// <summary>
/// Reads the files in content/settings: JSON settings by name, and plain texts by file name. Each file is read once in a run, and all callers get the
/// same object, so copy it before you change it.
/// </summary>
public static class ResourceManager
{
    static readonly PerRun<Dictionary<(Type, string), object?>> cache = new(() => []);

    public static GeneralSettings GetGeneralSettings() => GetSettings<GeneralSettings>();

    public static GameSettings GetGameSettings() => GetNewestSettings<GameSettings>();

    public static CipherSettings GetCipherSettings() => GetSettings<CipherSettings>();

    public static CurrencySettings GetCurrencySettings() => GetSettings<CurrencySettings>();

    /// <summary>Returns settings that ship with the game. If the file cannot be read, they have the default values that their constructor sets.</summary>
    /// <param name="name">The name of the file, without extension. Null for the name of the type.</param>
    public static T GetSettings<T>(string? name = null)
        where T : class, new()
    {
        name ??= typeof(T).Name;
        if (GetResource<T>(name) is { } found)
            return found;
        var usual = new T();
        cache.Value[(typeof(T), name)] = usual;
        return usual;
    }

    /// <summary>
    /// Like <see cref="GetSettings{T}"/>, but with the changes in loaded content bundles. Fields that the bundles leave out keep the value that ships
    /// with the game.
    /// </summary>
    public static T GetNewestSettings<T>()
        where T : class, new() => GetNewestSettings<T>(typeof(T).Name);

    /// <inheritdoc cref="GetNewestSettings{T}()"/>
    public static T GetNewestSettings<T>(string name)
        where T : class, new() => (AssetBundlesLoader.HasInstance ? AssetBundlesLoader.Instance.GetChangedSettings<T>(name) : null) ?? GetSettings<T>(name);

    /// <summary>Returns the content of a file, or null if it cannot be read. The log then says why.</summary>
    public static T? GetResource<T>(string path, string name = "")
        where T : class
    {
        if (name != "")
            path += "/" + name;
        if (cache.Value.TryGetValue((typeof(T), path), out var known))
            return (T?)known;
        var found = Load<T>(path);
        cache.Value[(typeof(T), path)] = found;
        return found;
    }

    /// <summary>Whether the game itself has this file. Settings may also exist only in a content bundle.</summary>
    internal static bool Ships(string file) => File.Exists(PathOf(file));

    internal static string FileName<T>(string path) => typeof(T) == typeof(string) ? path : path + ".json";

    /// <summary>Parses a file, or returns null if that fails. Settings are edited by hand, so the log says which line or value is wrong.</summary>
    internal static T? Read<T>(string file, Func<string> readText)
        where T : class
    {
        try
        {
            string text = readText();
            return typeof(T) == typeof(string) ? (T)(object)text : FieldJson.ReadWhatFits<T>(text, LogProblem, rejectUnknownFields: true);
        }
        catch (JsonException e)
        {
            App.Log.Error($"{file} is not read: line {e.LineNumber + 1} or the one before it is wrong. {e.Message}");
        }
        catch (Exception e)
        {
            App.Log.Error(file, e);
        }
        return null;

        void LogProblem(string wrong) => App.Log.Warn($"{file}: ignored, because it is unknown or invalid: {wrong}");
    }

    static T? Load<T>(string path)
        where T : class
    {
        string file = PathOf(FileName<T>(path));
        return Read<T>(file, () => File.ReadAllText(file));
    }

    static string PathOf(string file) => Path.Combine(App.Current.Settings.ContentFolder, "settings", file);
}
