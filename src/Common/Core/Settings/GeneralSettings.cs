using System.Reflection;
using System.Text.Json.Serialization;

namespace Hopreel.Common.Core.Settings;

/// <summary>What this build is and where its servers are: content/settings/GeneralSettings.json.</summary>
public sealed class GeneralSettings : IJsonOnDeserialized
{
    /// <summary>The save file is written as plain JSON, and whoever likes may change it. Both kinds can always be read.</summary>
    public bool DontEncryptLocalSaves;

    // The server's save answer sets these two; they last for the run.
    [JsonIgnore] public bool serverDebugMode, serverGodFingerMode;

    /// <summary>Built to be given away, as "dotnet publish" does.</summary>
    [JsonIgnore] public bool isReleaseBuild = typeof(GeneralSettings).Assembly.GetCustomAttribute<AssemblyConfigurationAttribute>()?.Configuration != "Debug";

    public bool _debugMode;

    /// <summary>The log is kept in a file from the start of the game.</summary>
    public bool ForceShowLogOnDevice;

    /// <summary>No mail with a reward after an update of the game.</summary>
    public bool DontCheckUpdateAward = true;

    /// <summary>The loading window waits for a tap on its play button.</summary>
    public bool ShowButtonONLoadingScreen;

    public bool _enableGodFinger;

    /// <summary>Settings in downloaded bundles do not count.</summary>
    public bool _useLocalResources;

    /// <summary>Rewarded ads are never ready.</summary>
    public bool DisableWatchAD;

    public bool _enableBankShop = true;

    public MajorBundleVersion majorBundleVersion = MajorBundleVersion.Production;
    public int bundleVersion;

    /// <summary>The build number. 0 switches the check for a newer build off.</summary>
    public string androidVersionCode = "1";

    /// <summary>One address for each <see cref="ServerEnvironment"/>, or one for all. Where there is none, the program's own server counts.</summary>
    public string[] serverBaseUrls = [];

    /// <summary>Where the game server inside the program listens, once it does.</summary>
    [JsonIgnore] public string ownServer = "";

    /// <summary>Where players' mails go.</summary>
    public string supportAddress = "";

    /// <summary>The page that leads to the game's own pages in social networks.</summary>
    public string socialLinksPage = "";

    /// <summary>The page that has the newest build.</summary>
    public string updatePage = "";

    public ServerEnvironment environment = ServerEnvironment.Localhost;

    /// <summary>From these levels on the player needs the content bundles of these names.</summary>
    public int[] AbLevels = [];

    /// <inheritdoc cref="AbLevels"/>
    public string[] AbBundleResourceNames = [];

    public int BUNDLE_VERSION_ITERATION = 10;

    public bool DebugMode => serverDebugMode || (!IsProductionBuild() && _debugMode);

    /// <summary>In players' hands. Then nothing opens the developers' tools, whatever the game server says.</summary>
    public bool IsReleased => isReleaseBuild || IsProductionBuild();

    /// <summary>Whether a save counts that somebody has written or changed by hand, as who makes the game may.</summary>
    public bool TakesHandmadeSaves => DontEncryptLocalSaves || !IsReleased;

    public bool EnableGodFinger => !IsReleased && (_enableGodFinger || serverGodFingerMode);

    public bool HasDebugPanel => !IsReleased && DebugMode;

    public bool UseLocalResources => _useLocalResources;

    /// <summary>The shop switch of this build, which the game server can overrule; the sales channel can close the shop all the same.</summary>
    public bool EnableBankShop =>
        !AppUtils.GetCHN().Contains("_NOIAP") && RemoteConfig.Current.RT_IAP_ON switch { -1 => false, 1 => true, _ => _enableBankShop };

    public int MajorBundleVersionInt => (int)majorBundleVersion + bundleVersion * BUNDLE_VERSION_ITERATION;

    /// <summary>Opens the developers' tools for this run, as this file can for every run.</summary>
    public void AllowTools() => _enableGodFinger = _debugMode = true;

    public bool IsProductionBuild() => environment == ServerEnvironment.Production;

    public int GetBuildNumber() => int.TryParse(androidVersionCode, out int number) ? number : 0;

    /// <summary>Other computers reach the same game server.</summary>
    [JsonIgnore] public bool IsServerShared => GetBaseURL() != ownServer;

    /// <summary>Empty as long as there is no game server.</summary>
    public string GetBaseURL() => serverBaseUrls.ElementAtOrDefault((int)environment) is { Length: > 0 } address ? address : ownServer;

    /// <summary>Where the game server runs, if that is another computer, and somebody else may read what it hears. Else empty.</summary>
    [JsonIgnore] public string ForeignHost => Uri.TryCreate(GetBaseURL(), UriKind.Absolute, out var address) && !address.IsLoopback ? address.Host : "";

    /// <summary>In this run that one counts, whatever the settings say.</summary>
    public void UseServer(string address) => serverBaseUrls = [.. Enumerable.Repeat(address, Enum.GetValues<ServerEnvironment>().Length)];

    public string GetSimpleVerText() => $"{AppUtils.GetAppVersion()} ({MajorBundleVersionInt})";

    /// <summary>A server's address as requests need it, also if somebody says only "192.168.1.5:8730".</summary>
    public static string Complete(string address) => address == "" ? "" : $"{(address.Contains("://") ? "" : "http://")}{address.TrimEnd('/')}/";

    // Whoever writes down his server by hand may name that alone.
    void IJsonOnDeserialized.OnDeserialized()
    {
        serverBaseUrls = [.. serverBaseUrls.Select(static address => Complete(address?.Trim() ?? ""))];
        if (serverBaseUrls is [var only]) UseServer(only);
    }
}

public enum MajorBundleVersion { Test = 1, Dev, Staging, Production }
