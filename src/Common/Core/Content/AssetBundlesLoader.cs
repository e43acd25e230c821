using Fields = System.Collections.Generic.Dictionary<string, System.Text.Json.JsonElement>;

namespace Hopreel.Common.Core.Content;

/// <summary>
/// Loads content bundles, and lists those that the game server offers. Files in a loaded bundle take precedence over the game's own content. Pictures, rigs
/// and texts are found by name as usual; settings must be read through this class.
/// </summary>
public sealed class AssetBundlesLoader : SceneSingleton<AssetBundlesLoader>
{
    const string SettingsBundle = "settings",
        FileExtension = ".bundle";

    readonly Dictionary<string, BundleParams> offered = [];
    readonly OrderedDictionary<string, AssetBundle> loaded = [];
    readonly Dictionary<string, object?> changedSettings = [];

    /// <summary>Raised when a bundle has been loaded, with its name.</summary>
    public event Action<string>? OnAssetBundleLoad;

    /// <summary>Raised when the player waits for something that must be downloaded first, such as a language that they have chosen.</summary>
    public event Action? DownloadRequested;

    public static new AssetBundlesLoader Instance => CreateInstance(keepAcrossScenes: true);

    public IReadOnlyDictionary<string, BundleParams> Offered => offered;

    /// <summary>Adds a bundle that the server offers, unless one with that name has been added before.</summary>
    public void AddBundleParams(BundleParams bundle) => offered.TryAdd(bundle.name, bundle);

    public void ClearBundleParams() => offered.Clear();

    public void RequestDownload() => DownloadRequested.Raise();

    public bool IsAssetBundleLoaded(string bundleName) => loaded.ContainsKey(bundleName);

    /// <summary>Whether exactly this version of the bundle is loaded.</summary>
    public bool IsLoaded(BundleParams bundle) => loaded.TryGetValue(bundle.name, out var known) && known.Hash == bundle.hash;

    /// <summary>Returns the path at which a downloaded bundle is stored for later runs. Each major bundle version has its own folder.</summary>
    public static string GetStoragePath(BundleParams bundle) => Path.Combine(Folder, $"{bundle.name}-{bundle.hash}{FileExtension}");

    /// <summary>Loads the bundles that were downloaded in earlier runs.</summary>
    public void LoadDownloaded()
    {
        // A crash may have left two versions of a bundle. The newer one is loaded last and replaces the older one.
        foreach (var file in FindStoredFiles("*" + FileExtension).OrderBy(file => file.LastWriteTimeUtc))
        {
            var parts = Path.GetFileNameWithoutExtension(file.Name).Split('-');
            Load(parts[0], file.FullName, parts[^1]);
        }
    }

    /// <summary>
    /// Loads the bundles that the server inside the program offers. They are on this computer already, as files called NAME.bundle. Leaves out languages that
    /// the player does not use.
    /// </summary>
    public void LoadBuiltIn(IEnumerable<string> files)
    {
        foreach (var file in files)
        {
            string name = Path.GetFileNameWithoutExtension(file);
            if (!Language.IsUnusedLanguageBundle(name))
                Load(name, file);
        }
    }

    /// <summary>Deletes stored bundles that the server no longer offers. Bundles that are already loaded can be used until the game ends.</summary>
    public void DeleteNoLongerOffered()
    {
        foreach (var file in FindStoredFiles("*").ExceptBy(offered.Values.Select(GetStoragePath), file => file.FullName))
        {
            try
            {
                file.Delete();
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                App.Log.Warn($"{file} could not be deleted: {e.Message}");
            }
        }
    }

    public void AddLoadedBundle(string bundleName, AssetBundle bundle)
    {
        UnloadAssetBundle(bundleName);
        loaded.Add(bundleName, bundle);
        changedSettings.Clear();
        App.Content.Add(bundle.Files);
        OnAssetBundleLoad.Raise(bundleName);
    }

    public void UnloadAssetBundle(string bundleName)
    {
        if (!loaded.Remove(bundleName, out var bundle))
            return;
        changedSettings.Clear();
        App.Content.Remove(bundle.Files);
    }

    /// <summary>
    /// Returns a feature's settings, with the changes in loaded bundles, or null if there are no such settings. Once the bundle "settings" is loaded, this
    /// also returns null for settings that are in no bundle, which turns the feature off.
    /// </summary>
    public T? GetSettingsAsset<T>(string assetName)
        where T : class =>
        GetChangedSettings<T>(assetName) ?? (UsesBundles && IsAssetBundleLoaded(SettingsBundle) ? null : ResourceManager.GetResource<T>(assetName));

    /// <summary>Returns the settings that ship with the game, with the changes in loaded bundles. Null if no bundle changes them.</summary>
    internal T? GetChangedSettings<T>(string assetName)
        where T : class => changedSettings.TryGetValue(assetName, out var known) ? (T?)known : ReadChangedSettings<T>(assetName);

    T? ReadChangedSettings<T>(string assetName)
        where T : class
    {
        string file = ResourceManager.FileName<T>(assetName);
        // Checks whether a bundle has the file, not whether its settings are valid. So if a bundle's settings cannot be read, the other settings apply, and
        // the feature is not turned off.
        var settings = !GetAllSettings<string>(file).Any()
            ? null
            : ResourceManager.Read<T>($"{file} with the changes of content bundles", () =>
                FieldJson.Merge([
                    ResourceManager.Ships(file) ? ResourceManager.GetResource<Fields>(assetName) ?? [] : [],
                    .. GetAllSettings<Fields>(assetName).Reverse(),
                ])
            );
        changedSettings[assetName] = settings;
        return settings;
    }

    /// <summary>Returns the settings with that name from all loaded bundles that have them, the newest first.</summary>
    public IEnumerable<T> GetAllSettings<T>(string assetName)
        where T : class => UsesBundles ? loaded.Values.Reverse().Select(bundle => bundle.GetSettings<T>(assetName)).OfType<T>() : [];

    void Load(string name, string file, string? hash = null)
    {
        try
        {
            var bundle = new AssetBundle(File.ReadAllBytes(file));
            if (hash != null && bundle.Hash != hash)
                throw new InvalidDataException("the file is corrupt");
            AddLoadedBundle(name, bundle);
        }
        catch (Exception e)
        {
            App.Log.Warn($"{file} cannot be loaded: {e.Message}");
        }
    }

    static string Folder => Path.Combine(App.Current.Settings.DataFolder, $"bundles_{ResourceManager.GetGeneralSettings().MajorBundleVersionInt}");

    static bool UsesBundles => !ResourceManager.GetGeneralSettings().UseLocalResources;

    static FileInfo[] FindStoredFiles(string pattern) => Directory.Exists(Folder) ? new DirectoryInfo(Folder).GetFiles(pattern) : [];
}
