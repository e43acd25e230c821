using System.Text;
using System.Text.Json.Nodes;

namespace Hopreel.Common.Core.Save;

// Reads and stores the list of content bundles that the server offers. Until a list has been downloaded, the one that ships with the game is used.
partial class StorageController
{
    /// <summary>Reads the list of content bundles and passes it to <see cref="AssetBundlesLoader"/>. Returns false if there is no usable list.</summary>
    public bool ReadBundlesJson()
    {
        if (BundleList.Read((content, _) => TryUseBundleList(content) ? content : null).Value != null)
            return true;
        // Does not use the built-in list from the first of the AbLevels on, because the player then needs content that does not ship with the game.
        if (ResourceManager.GetGeneralSettings().AbLevels is [var first, ..] && Progress.HighestLevel >= first)
            return false;
        return ResourceManager.GetResource<string>($"BundlesJson/android/{BundleListName}") is { } builtIn && TryUseBundleList(Encoding.UTF8.GetBytes(builtIn));
    }

    /// <summary>
    /// Uses a downloaded list of content bundles and stores it for later runs. If the list is invalid, returns false and goes back to the previous one.
    /// </summary>
    public bool ProcessBundleList(byte[] bytes)
    {
        if (!TryUseBundleList(bytes))
        {
            ReadBundlesJson();
            return false;
        }
        if (BundleList.Write(bytes) is { } problem)
            App.Log.Error("storing the list of content bundles", problem);
        return true;
    }

    public static int GetFullBundleVersion(int version) => version + ResourceManager.GetGeneralSettings().MajorBundleVersionInt * 100000;

    static string BundleListName => $"bundles_{ResourceManager.GetGeneralSettings().MajorBundleVersionInt}.json";

    static SafeFile BundleList => new(Path.Combine(App.Current.Settings.DataFolder, BundleListName));

    static bool TryUseBundleList(byte[] list)
    {
        var settings = ResourceManager.GetGeneralSettings();
        var loader = AssetBundlesLoader.Instance;
        loader.ClearBundleParams();
        try
        {
            foreach (var (name, value) in JsonNode.Parse(list)!["data"]!.AsObject())
            {
                var (version, size, hash) = value is JsonObject described
                    ? (described["v"]!.GetValue<int>(), described["fs"]!.GetValue<int>(), described["h"]?.GetValue<string>() ?? "")
                    : (value!.GetValue<int>(), 0, "");
                var address = $"{settings.GetBaseURL()}v2-bundles/android/gv{settings.MajorBundleVersionInt}/v{version}/{name}.bundle";
                var bundle = new BundleParams(name, address, version, size, GetFullBundleVersion(version), hash);
                if (!bundle.IsValid)
                    throw new FormatException($"{bundle} is not a valid bundle");
                loader.AddBundleParams(bundle);
            }
            return true;
        }
        catch (Exception e)
        {
            App.Log.Warn($"the list of content bundles is invalid: {e.Message}");
            return false;
        }
    }
}
