namespace Hopreel.Game.Net.Content;

/// <summary>
/// Content bundles: those that the server offers and those that are loaded. Whoever asks for a feature's settings asks
/// here and gets them from the bundle "settings" when that is loaded, and from what ships with the game otherwise.
/// </summary>
public sealed class AssetBundlesLoader : SceneSingleton<AssetBundlesLoader>
{
    const string SettingsBundle = "settings";

    readonly Dictionary<string, BundleParams> offered = [];
    readonly Dictionary<string, AssetBundle> loaded = [];

    public static new AssetBundlesLoader Instance => CreateInstance(keepAcrossScenes: true);

    public IReadOnlyDictionary<string, BundleParams> Offered => offered;

    /// <summary>The first of a name counts.</summary>
    public void AddBundleParams(BundleParams bundle) => offered.TryAdd(bundle.name, bundle);

    public void ClearBundleParams() => offered.Clear();

    public bool IsAssetBundleLoaded(string bundleName) => loaded.ContainsKey(bundleName);

    public void AddLoadedBundle(string bundleName, AssetBundle bundle)
    {
        UnloadAssetBundle(bundleName);
        loaded[bundleName] = bundle;
    }

    public void UnloadAssetBundle(string bundleName)
    {
        if (loaded.Remove(bundleName, out var bundle)) bundle.Dispose();
    }

    /// <summary>An asset of a loaded bundle, or null.</summary>
    public T? GetBundleAsset<T>(string bundleName, string path) where T : class => loaded.GetValueOrDefault(bundleName)?.Load<T>(path);

    /// <summary>A feature's settings by name, or null. A loaded bundle answers alone: what it leaves out is switched off.</summary>
    public T? GetSettingsAsset<T>(string assetName) where T : class =>
        UsesSettingsBundle ? GetBundleAsset<T>(SettingsBundle, assetName) : ResourceManager.GetResource<T>(assetName);

    /// <summary>Settings that the game cannot do without: null leaves them to what ships with it.</summary>
    internal T? GetNewerSettings<T>(string assetName) where T : class =>
        UsesSettingsBundle ? GetBundleAsset<T>(SettingsBundle, assetName) : null;

    bool UsesSettingsBundle => IsAssetBundleLoaded(SettingsBundle) && !ResourceManager.GetGeneralSettings().UseLocalResources;

    protected override void OnDestroy()
    {
        base.OnDestroy();
        foreach (var bundle in loaded.Values) bundle.Dispose();
    }
}
