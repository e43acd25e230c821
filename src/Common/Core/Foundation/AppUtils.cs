using System.Text.RegularExpressions;
using Hopreel.Phone;

namespace Hopreel.Common.Core.Foundation;

/// <summary>What the game reports of the device and the build, and a few things that it asks of them.</summary>
public static partial class AppUtils
{
    const string TimeScaleKey = "gamespeed";

    /// <summary>The player's identity as a device.</summary>
    public static string GetDeviceId() => Device.Current.Id;

    /// <summary>A computer has none, nor does a phone whose owner said no.</summary>
    public static string GetAdvertisingID() => "none";

    public static string GetCHN() => Device.Current.Channel;

    public static string GetpkgName() => Device.Current.PackageName;

    public static string GetPlatformType() => "android";

    public static string GetDeviceModel() => Device.Current.Model;

    public static string GetOperatingSystem() => Device.Current.OperatingSystem;

    /// <summary>The number in the system's name, or all of the name.</summary>
    public static string GetMobileOSVersion() =>
        VersionNumber().Match(GetOperatingSystem()) is { Success: true } number ? number.Value : GetOperatingSystem();

    public static string GetRam() => $"{Device.Current.MemoryInMegabytes}MB";

    public static string GetScreenResolutionString() => $"{Screen.CanvasWidth} x {Screen.CanvasHeight}";

    public static string GetAppVersion() => Device.Current.AppVersion;

    public static string GetGameVersion()
    {
        var settings = ResourceManager.GetGeneralSettings();
        return $"{GetAppVersion()} ({settings.androidVersionCode}) bv={settings.MajorBundleVersionInt}";
    }

    /// <summary>The name that the game server knows the player by; empty before the first login.</summary>
    public static string GetUserTag() => LocalStorage.Instance.GetUserTag() ?? "";

    /// <summary>The speed of the game, kept for the next start.</summary>
    public static void SetTimeScale(float scale)
    {
        App.Clock.Scale = scale;
        Preferences.SetFloat(TimeScaleKey, scale);
    }

    /// <summary>The speed that was set in an earlier run, for who may change it.</summary>
    public static void RestoreTimeScale() => App.Clock.Scale = GameSettings.GodFingerEnabled ? Preferences.GetFloat(TimeScaleKey, 1) : 1;

    [GeneratedRegex(@"\d+\.\d+(\.\d+)?")]
    private static partial Regex VersionNumber();

    public static class IPManager
    {
        public static string GetLocalIPAddress() => Device.Current.LocalAddress;
    }
}
