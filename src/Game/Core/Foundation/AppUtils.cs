using System.Text.RegularExpressions;
using Hopreel.Phone;

namespace Hopreel.Game.Core.Foundation;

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

    public static bool GetIsShopEnabled() => ResourceManager.GetGeneralSettings().EnableBankShop;

    /// <summary>A mail to support that tells what the player would have to look up.</summary>
    public static string GetReportIssueMail(int coins, int level) => Language.Get("Mail.ReportIssue.Text",
        GetUserTag(), GetOperatingSystem(), GetDeviceModel(), GetGameVersion(), GetRam(), GetDeviceId(), coins, level);

    /// <summary>The name that the game server knows the player by; empty before the first login.</summary>
    public static string GetUserTag() => LocalStorage.Instance.GetUserTag() ?? "";

    // A clan's badge is a text of three numbers: camp_background_icon.
    public static int GetClanBadgeCamp(string badge) => GetBadgeField(badge, 0) is var camp and < 3 ? camp : 1;

    public static int GetClanBadgeBG(string badge) => GetBadgeField(badge, 1);

    public static int GetClanBadgeIcon(string badge) => GetBadgeField(badge, 2);

    /// <summary>The speed of the game, kept for the next start.</summary>
    public static void SetTimeScale(float scale)
    {
        App.Clock.Scale = scale;
        Preferences.SetFloat(TimeScaleKey, scale);
    }

    /// <summary>The speed that was set in an earlier run.</summary>
    public static void RestoreTimeScale() => App.Clock.Scale = Preferences.GetFloat(TimeScaleKey, 1);

    // 0 without a badge; 1 stands in for a field that is missing or no number.
    static int GetBadgeField(string badge, int index)
    {
        if (badge == "") return 0;
        var fields = badge.Split('_');
        return index < fields.Length && int.TryParse(fields[index], out int value) && value >= 0 ? value : 1;
    }

    [GeneratedRegex(@"\d+\.\d+(\.\d+)?")]
    private static partial Regex VersionNumber();

    public static class IPManager
    {
        public static string GetLocalIPAddress() => Device.Current.LocalAddress;
    }
}
