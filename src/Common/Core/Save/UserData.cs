using Hopreel.Phone;

namespace Hopreel.Common.Core.Save;

/// <summary>The player's account, sessions and what he typed.</summary>
public sealed partial class UserData : BaseData
{
    static readonly string[] countries = Enum.GetNames<ISOCountryCode>();

    public string langCode = "";
    public int lastLoginTime;
    public int loginTimeDelta;
    public string lastSaveTime = "";
    public string country = "";
    public string city = "";
    public int loginCount;

    /// <summary>Seconds played in all.</summary>
    public long onlineTime;

    /// <summary>Up to which second of this run they are counted. Who goes on from another save plays that from then on.</summary>
    double counted = App.Clock.Now;

    public string appRegVer = "";
    public List<UserInput> userInputs = [];

    /// <summary>The player's country as others see it.</summary>
    public ISOCountryCode Country => Array.IndexOf(countries, country) is >= 0 and var number ? (ISOCountryCode)number : ISOCountryCode.XX;

    public override void Update()
    {
        // Earlier builds noted it, and a copy of this lies on the game server, which promises to keep no address.
        lastLoginIP = "";
        langCode = Language.Chosen.ToLowerInvariant();
        InitOrUpdateUserData();
        lastSaveTime = DateTimeUtils.GetCurrentTime().ToString();
        long played = (long)(App.Clock.Now - counted);
        onlineTime += played;
        counted += played;
    }

    public override void Apply()
    {
        if (langCode != "") Language.SwitchLanguage(LocalizationSettings.GetLanguageEnum(langCode));
        if (lastSaveTime == "") lastSaveTime = DateTimeUtils.GetCurrentTime().ToString();
        CountAbsence();
    }

    public void InitOrUpdateUserData()
    {
        if (appRegVer == "") appRegVer = AppUtils.GetAppVersion();
        if (lastSaveTime == "") lastSaveTime = DateTimeUtils.GetCurrentTime().ToString();
        if (Device.Current.Country is { Length: > 0 } here) country = here;
        CountAbsence();
        appLastLoginVer = AppUtils.GetAppVersion();
    }

    // Every save moves the time on, so this is the time since the last save or login.
    void CountAbsence()
    {
        int now = DateTimeUtils.GetCurrentTime();
        loginTimeDelta = lastLoginTime == 0 ? 0 : now - lastLoginTime;
        lastLoginTime = now;
        if (StorageController.HasSave) StorageController.Progress.CountAbsence(loginTimeDelta);
    }

    /// <summary>A text that the player typed, such as his name, by its key.</summary>
    public struct UserInput
    {
        public string key;
        public string name;
    }
}
