using System.Reflection;
using System.Text.Json.Serialization;

namespace Hopreel.Common.Core.Settings;

/// <summary>Settings of this build and the addresses of its servers: content/settings/GeneralSettings.json.</summary>
public sealed class GeneralSettings : IJsonOnDeserialized
{
    /// <summary>Whether the save is written as plain JSON, which may then be edited by hand. The game can always read its own saves in both forms.</summary>
    public bool DontEncryptLocalSaves;

    /// <summary>
    /// Whether the game server has enabled the debug mode. Received together with the server's copy of the save. Applies until the game ends.
    /// </summary>
    [JsonIgnore]
    public bool serverDebugMode;

    /// <summary>
    /// Whether the game server has enabled the developers' tools. Received together with the server's copy of the save. Applies until the game ends.
    /// </summary>
    [JsonIgnore]
    public bool serverGodFingerMode;

    /// <summary>Whether this is a release build, such as "dotnet publish" makes.</summary>
    [JsonIgnore]
    public bool isReleaseBuild = typeof(GeneralSettings).Assembly.GetCustomAttribute<AssemblyConfigurationAttribute>()?.Configuration != "Debug";

    public bool _debugMode;

    /// <summary>Whether the log file gets all messages, not only warnings and errors.</summary>
    public bool ForceShowLogOnDevice;

    /// <summary>Turns off the letter with a reward that players get after an update of the game.</summary>
    public bool DontCheckUpdateAward = true;

    /// <summary>Whether the loading window waits for a tap on its play button.</summary>
    public bool ShowButtonONLoadingScreen;

    public bool _enableGodFinger;

    /// <summary>Whether the game ignores the settings in content bundles.</summary>
    public bool _useLocalResources;

    /// <summary>Turns off all acts, which are short shows in place of ads.</summary>
    public bool DisableWatchAD;

    /// <summary>Whether no act starts by itself while the developers' tools are enabled.</summary>
    public bool _disableAdIL;

    public bool _enableBankShop = true;

    public MajorBundleVersion majorBundleVersion = MajorBundleVersion.Production;
    public int bundleVersion;

    /// <summary>The build number. 0 turns off the check for a newer build.</summary>
    public string androidVersionCode = "1";

    /// <summary>
    /// Addresses of the game server: one for each <see cref="ServerEnvironment"/>, or a single one for all. If the address is missing or empty, the game
    /// uses the server inside the program.
    /// </summary>
    public string[] serverBaseUrls = [];

    /// <summary>The address of the game server inside the program. Empty until that server has started.</summary>
    [JsonIgnore]
    public string ownServerAddress = "";

    /// <summary>The e-mail address for players' questions. The game has no link to it if it is empty.</summary>
    public string supportAddress = "";

    /// <summary>Address of the web page that forwards to the game's pages in social networks. The game has no link to it if it is empty.</summary>
    public string socialLinksPage = "";

    /// <summary>Address of the web page with the newest build. The game has no link to it if it is empty.</summary>
    public string updatePage = "";

    public ServerEnvironment environment = ServerEnvironment.Localhost;

    /// <summary>From each of these levels on, the player needs the content bundle at the same index in <see cref="AbBundleResourceNames"/>.</summary>
    public int[] AbLevels = [];

    /// <summary>The names of the content bundles for <see cref="AbLevels"/>.</summary>
    public string[] AbBundleResourceNames = [];

    public int BUNDLE_VERSION_ITERATION = 10;

    public bool DebugMode => serverDebugMode || (!IsProductionBuild() && _debugMode);

    /// <summary>Whether this build is for players. The developers' tools are then always disabled, whatever the game server says.</summary>
    public bool IsReleased => isReleaseBuild || IsProductionBuild();

    /// <summary>Whether the game accepts saves that were written or edited by hand. Developers' builds do, and builds that do not encrypt saves.</summary>
    public bool AcceptsEditedSaves => DontEncryptLocalSaves || !IsReleased;

    public bool EnableGodFinger => !IsReleased && (_enableGodFinger || serverGodFingerMode);

    public bool HasDebugPanel => !IsReleased && DebugMode;

    public bool UseLocalResources => _useLocalResources;

    /// <summary>
    /// Whether the shop sells goods for money. The game server can override this build's setting, but in a sales channel with "_NOIAP" in its name the shop
    /// is always closed.
    /// </summary>
    public bool EnableBankShop =>
        !AppUtils.GetCHN().Contains("_NOIAP")
        && RemoteConfig.Current.RT_IAP_ON switch
        {
            -1 => false,
            1 => true,
            _ => _enableBankShop,
        };

    public int MajorBundleVersionInt => (int)majorBundleVersion + bundleVersion * BUNDLE_VERSION_ITERATION;

    /// <summary>Enables the developers' tools for this run, except in a build for players. The settings file can enable them for every run.</summary>
    public void EnableDeveloperTools() => _enableGodFinger = _debugMode = true;

    public bool IsProductionBuild() => environment == ServerEnvironment.Production;

    public int GetBuildNumber() => int.TryParse(androidVersionCode, out int number) ? number : 0;

    /// <summary>Whether the game uses a server outside this program, which other players may use too.</summary>
    [JsonIgnore]
    public bool IsServerShared => GetBaseURL() != ownServerAddress;

    /// <summary>Returns the address of the game server. Empty as long as there is none.</summary>
    public string GetBaseURL() => serverBaseUrls.ElementAtOrDefault((int)environment) is { Length: > 0 } address ? address : ownServerAddress;

    /// <summary>
    /// The host name of the game server if it runs on another computer, where somebody else may read what the game sends. Empty if it runs on this one.
    /// </summary>
    [JsonIgnore]
    public string RemoteHost => Uri.TryCreate(GetBaseURL(), UriKind.Absolute, out var address) && !address.IsLoopback ? address.Host : "";

    /// <summary>Uses the game server at this address for this run, whatever the settings say.</summary>
    public void UseServer(string address) => serverBaseUrls = [.. Enumerable.Repeat(address, Enum.GetValues<ServerEnvironment>().Length)];

    public string GetSimpleVerText() => $"{AppUtils.GetAppVersion()} ({MajorBundleVersionInt})";

    /// <summary>Completes a server address for requests: "192.168.1.5:8730" becomes "http://192.168.1.5:8730/".</summary>
    public static string CompleteAddress(string address) => address == "" ? "" : $"{(address.Contains("://") ? "" : "http://")}{address.TrimEnd('/')}/";

    // Accepts a single address for all environments, and addresses without "http://", because these settings are edited by hand.
    void IJsonOnDeserialized.OnDeserialized()
    {
        serverBaseUrls = [.. serverBaseUrls.Select(static address => RejectInvalid(CompleteAddress(address?.Trim() ?? "")))];
        if (serverBaseUrls is [var only])
            UseServer(only);
        if (!int.TryParse(androidVersionCode, out _))
            App.Log.Warn($"GeneralSettings.json: there is no check for a newer build, because androidVersionCode is not a whole number: {androidVersionCode}");
        if (AbLevels.Length != AbBundleResourceNames.Length)
            App.Log.Warn("GeneralSettings.json: AbLevels and AbBundleResourceNames must have the same length. The surplus entries are ignored");
    }

    static string RejectInvalid(string address)
    {
        if (address == "" || Uri.TryCreate(address, UriKind.Absolute, out _))
            return address;
        App.Log.Error($"GeneralSettings.json: ignored, because it is not the address of a server: {address}");
        return "";
    }
}

public enum MajorBundleVersion
{
    Test = 1,
    Dev,
    Staging,
    Production,
}
