using Hopreel.Phone;

namespace Hopreel.Common.Core.Save;

/// <summary>The player's account, their visits, and the texts that they have typed.</summary>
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

    /// <summary>Total playing time in seconds, up to the latest save.</summary>
    public long onlineTime;

    /// <summary>
    /// The time up to which <see cref="onlineTime"/> includes the playing time, in seconds since the start of this run. At first it is the time at which this
    /// save was loaded, because earlier playing time in this run belongs to another save.
    /// </summary>
    double countedUntil = App.Clock.Now;

    public string appRegVer = "";
    public List<UserInput> userInputs = [];

    /// <summary>Total playing time in seconds, up to now.</summary>
    public long SecondsPlayed => onlineTime + (long)(App.Clock.Now - countedUntil);

    /// <summary>The player's country, as other players see it. XX if it is not known.</summary>
    public ISOCountryCode Country => Array.IndexOf(countries, country) is >= 0 and var number ? (ISOCountryCode)number : ISOCountryCode.XX;

    public override void Update()
    {
        langCode = Language.Chosen.ToLowerInvariant();
        InitOrUpdateUserData();
        lastSaveTime = DateTimeUtils.GetCurrentTime().ToString();
        long played = (long)(App.Clock.Now - countedUntil);
        onlineTime += played;
        countedUntil += played;
    }

    public override void Apply()
    {
        // The save may come from another computer. A language that was chosen on this one stays.
        if (langCode != "" && Language.Chosen == "")
            Language.SwitchLanguage(LocalizationSettings.GetLanguageEnum(langCode));
        if (lastSaveTime == "")
            lastSaveTime = DateTimeUtils.GetCurrentTime().ToString();
        CountAbsence();
    }

    public void InitOrUpdateUserData()
    {
        if (appRegVer == "")
            appRegVer = AppUtils.GetAppVersion();
        if (lastSaveTime == "")
            lastSaveTime = DateTimeUtils.GetCurrentTime().ToString();
        if (Device.Current.Country is { Length: > 0 } here)
            country = here;
        CountAbsence();
        appLastLoginVer = AppUtils.GetAppVersion();
    }

    // Calculates the time since the last save or login, because every save updates lastLoginTime.
    void CountAbsence()
    {
        int now = DateTimeUtils.GetCurrentTime();
        loginTimeDelta = lastLoginTime == 0 ? 0 : now - lastLoginTime;
        lastLoginTime = now;
        if (StorageController.HasSave)
            StorageController.Progress.ApplyAbsence(loginTimeDelta);
    }

    /// <summary>A text that the player has typed, such as their name, with its key.</summary>
    public struct UserInput
    {
        public string key;
        public string name;
    }
}
