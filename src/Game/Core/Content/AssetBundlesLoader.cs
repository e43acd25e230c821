namespace Hopreel.Game.Core.Content;

/// <summary>
/// Content bundles: those that the server offers and those that are loaded. What a loaded one holds lies over the game's own
/// content: its pictures, rigs and texts are found by name like all others, and its settings through here.
/// </summary>
public sealed class AssetBundlesLoader : SceneSingleton<AssetBundlesLoader>
{
    const string SettingsBundle = "settings";

    readonly Dictionary<string, BundleParams> offered = [];
    readonly OrderedDictionary<string, AssetBundle> loaded = [];

    public static new AssetBundlesLoader Instance => CreateInstance(keepAcrossScenes: true);

    public IReadOnlyDictionary<string, BundleParams> Offered => offered;

    /// <summary>The first of a name counts.</summary>
    public void AddBundleParams(BundleParams bundle) => offered.TryAdd(bundle.name, bundle);

    public void ClearBundleParams() => offered.Clear();

    public bool IsAssetBundleLoaded(string bundleName) => loaded.ContainsKey(bundleName);

    public void AddLoadedBundle(string bundleName, AssetBundle bundle)
    {
        UnloadAssetBundle(bundleName);
        loaded.Add(bundleName, bundle);
        App.Content.Add(bundle.Files);
    }

    public void UnloadAssetBundle(string bundleName)
    {
        if (loaded.Remove(bundleName, out var bundle)) App.Content.Remove(bundle.Files);
    }

    /// <summary>
    /// A feature's settings by name, or null. Once the bundle "settings" is loaded, bundles answer alone: what they leave out is switched off.
    /// </summary>
    public T? GetSettingsAsset<T>(string assetName) where T : class =>
        GetNewerSettings<T>(assetName) ?? (UsesBundles && IsAssetBundleLoaded(SettingsBundle) ? null : ResourceManager.GetResource<T>(assetName));

    /// <summary>Settings that the game cannot do without: null leaves them to what ships with it.</summary>
    internal T? GetNewerSettings<T>(string assetName) where T : class =>
        UsesBundles ? loaded.Values.Reverse().Select(bundle => bundle.GetSettings<T>(assetName)).FirstOrDefault(found => found != null) : null;

    static bool UsesBundles => !ResourceManager.GetGeneralSettings().UseLocalResources;
}
