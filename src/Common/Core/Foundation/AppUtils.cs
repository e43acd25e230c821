using System.Text.RegularExpressions;
using Hopreel.Phone;

namespace Hopreel.Common.Core.Foundation;

/// <summary>Information about the device and the build, mostly for the game server, and the speed of the game.</summary>
public static partial class AppUtils
{
    const string TimeScaleKey = "gamespeed";

    /// <summary>An ID of this installation. It changes only when the player has all their data deleted.</summary>
    public static string GetDeviceId() => Device.Current.Id;

    /// <summary>Always "none", because a computer has no advertising ID. A phone reports the same if its owner does not share the ID.</summary>
    public static string GetAdvertisingID() => "none";

    public static string GetCHN() => Device.Current.Channel;

    public static string GetpkgName() => Device.Current.PackageName;

    public static string GetPlatformType() => "android";

    public static string GetDeviceModel() => Device.Current.Model;

    public static string GetOperatingSystem() => Device.Current.OperatingSystem;

    /// <summary>The version number in the operating system's name, or the whole name if it has none.</summary>
    public static string GetMobileOSVersion() => VersionNumber().Match(GetOperatingSystem()) is { Success: true } number ? number.Value : GetOperatingSystem();

    public static string GetRam() => $"{Device.Current.MemoryInMegabytes}MB";

    /// <summary>Returns the size of the game's window, not of the whole screen, in pixels.</summary>
    public static string GetScreenResolutionString() => $"{App.Screen.PixelWidth} x {App.Screen.PixelHeight}";

    public static string GetAppVersion() => Device.Current.AppVersion;

    public static string GetGameVersion()
    {
        var settings = ResourceManager.GetGeneralSettings();
        return $"{GetAppVersion()} ({settings.androidVersionCode}) bv={settings.MajorBundleVersionInt}";
    }

    /// <summary>The player's tag, which is their public ID on the game server. Empty before the first login.</summary>
    public static string GetUserTag() => LocalStorage.Instance.GetUserTag() ?? "";

    /// <summary>Sets the speed of the game, and stores it for the next start. 1 is normal.</summary>
    public static void SetTimeScale(float scale)
    {
        App.Clock.Scale = scale;
        Preferences.SetFloat(TimeScaleKey, scale);
    }

    /// <summary>Restores the speed that was set in an earlier run, if the developers' tools are enabled.</summary>
    public static void RestoreTimeScale() => App.Clock.Scale = GameSettings.GodFingerEnabled ? Preferences.GetFloat(TimeScaleKey, 1) : 1;

    [GeneratedRegex(@"\d+\.\d+(\.\d+)?")]
    private static partial Regex VersionNumber();

    public static class IPManager
    {
        public static string GetLocalIPAddress() => Device.Current.LocalAddress;
    }
}
