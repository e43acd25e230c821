using Fields = System.Collections.Generic.Dictionary<string, System.Text.Json.JsonElement>;

namespace Hopreel.Common.Core.Content;

/// <summary>
/// Content bundles: those that the server offers and those that are loaded. What a loaded one holds lies over the game's own
/// content: its pictures, rigs and texts are found by name like all others, and its settings through here.
/// </summary>
public sealed class AssetBundlesLoader : SceneSingleton<AssetBundlesLoader>
{
    const string SettingsBundle = "settings", Ending = ".bundle";

    readonly Dictionary<string, BundleParams> offered = [];
    readonly OrderedDictionary<string, AssetBundle> loaded = [];
    readonly Dictionary<string, object?> changed = [];

    /// <summary>Raised with the name of each bundle that is loaded.</summary>
    public event Action<string>? OnAssetBundleLoad;

    /// <summary>Raised when the player has chosen something that is still to come, and waits for it.</summary>
    public event Action? Awaited;

    public static new AssetBundlesLoader Instance => CreateInstance(keepAcrossScenes: true);

    public IReadOnlyDictionary<string, BundleParams> Offered => offered;

    /// <summary>The first of a name counts.</summary>
    public void AddBundleParams(BundleParams bundle) => offered.TryAdd(bundle.name, bundle);

    public void ClearBundleParams() => offered.Clear();

    public void Await() => Awaited.Raise();

    public bool IsAssetBundleLoaded(string bundleName) => loaded.ContainsKey(bundleName);

    /// <summary>Whether just this one is loaded, not an older one of its name.</summary>
    public bool IsLoaded(BundleParams bundle) => loaded.TryGetValue(bundle.name, out var known) && known.Hash == bundle.hash;

    /// <summary>Where a bundle is kept for later starts. Builds of another major version have another folder.</summary>
    public static string FileOf(BundleParams bundle) => Path.Combine(Folder, $"{bundle.name}-{bundle.hash}{Ending}");

    /// <summary>Loads what came in earlier runs.</summary>
    public void LoadKept()
    {
        // Where a kill left two of a name, the newer one counts.
        foreach (var file in KeptFiles("*" + Ending).OrderBy(file => file.LastWriteTimeUtc))
        {
            var parts = Path.GetFileNameWithoutExtension(file.Name).Split('-');
            Load(parts[0], file.FullName, parts[^1]);
        }
    }

    /// <summary>Loads what lies beside the game, NAME.bundle, for its own server to offer. Languages that the player does not read stay there.</summary>
    public void LoadOwn(IEnumerable<string> files)
    {
        foreach (var file in files)
            if (Path.GetFileNameWithoutExtension(file) is var name && !Language.IsForOthers(name)) Load(name, file);
    }

    /// <summary>Deletes what is kept and no longer offered. What is loaded stays so until the game ends.</summary>
    public void DeleteOld()
    {
        foreach (var file in KeptFiles("*").ExceptBy(offered.Values.Select(FileOf), file => file.FullName))
        {
            try { file.Delete(); }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException) { App.Log.Warn($"{file} stays: {e.Message}"); }
        }
    }

    public void AddLoadedBundle(string bundleName, AssetBundle bundle)
    {
        UnloadAssetBundle(bundleName);
        loaded.Add(bundleName, bundle);
        changed.Clear();
        App.Content.Add(bundle.Files);
        OnAssetBundleLoad.Raise(bundleName);
    }

    public void UnloadAssetBundle(string bundleName)
    {
        if (!loaded.Remove(bundleName, out var bundle)) return;
        changed.Clear();
        App.Content.Remove(bundle.Files);
    }

    /// <summary>
    /// A feature's settings by name, with the fields that bundles give anew, or null. Once the bundle "settings" is loaded, a feature is switched off
    /// whose settings no bundle has.
    /// </summary>
    public T? GetSettingsAsset<T>(string assetName) where T : class =>
        GetChangedSettings<T>(assetName) ?? (UsesBundles && IsAssetBundleLoaded(SettingsBundle) ? null : ResourceManager.GetResource<T>(assetName));

    /// <summary>What ships with the game, with the fields that bundles give anew; null when none does.</summary>
    internal T? GetChangedSettings<T>(string assetName) where T : class =>
        changed.TryGetValue(assetName, out var known) ? (T?)known : ReadChangedSettings<T>(assetName);

    T? ReadChangedSettings<T>(string assetName) where T : class
    {
        string file = ResourceManager.FileName<T>(assetName);
        // What cannot be read is left out, and switches nothing off.
        var settings = !GetAllSettings<string>(file).Any() ? null : ResourceManager.Read<T>($"{file} with the changes of content bundles",
            () => FieldJson.Merge([ResourceManager.GetResource<Fields>(assetName) ?? [], .. GetAllSettings<Fields>(assetName).Reverse()]));
        changed[assetName] = settings;
        return settings;
    }

    /// <summary>Settings of that name from all bundles that have some, the newest first.</summary>
    public IEnumerable<T> GetAllSettings<T>(string assetName) where T : class =>
        UsesBundles ? loaded.Values.Reverse().Select(bundle => bundle.GetSettings<T>(assetName)).OfType<T>() : [];

    void Load(string name, string file, string? hash = null)
    {
        try
        {
            var bundle = new AssetBundle(File.ReadAllBytes(file));
            if (hash != null && bundle.Hash != hash) throw new InvalidDataException("it is damaged");
            AddLoadedBundle(name, bundle);
        }
        catch (Exception e) { App.Log.Warn($"{file} is of no use, and will be fetched again: {e.Message}"); }
    }

    static string Folder => Path.Combine(App.Current.Settings.DataFolder, $"bundles_{ResourceManager.GetGeneralSettings().MajorBundleVersionInt}");

    static bool UsesBundles => !ResourceManager.GetGeneralSettings().UseLocalResources;

    static FileInfo[] KeptFiles(string pattern) => Directory.Exists(Folder) ? new DirectoryInfo(Folder).GetFiles(pattern) : [];
}
