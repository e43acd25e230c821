namespace Hopreel.Game.Analytics;

public static class InstallReferrer
{
    // Players from before this moment were not asked where they came from: the end of 23 March 2023 at UTC+8.
    const int AttributionBegan = 1679673599;

    const string Key = "utmsource";

    /// <summary>Where the player came from: 0 an advertisement, 1 by himself, 3 the social network.</summary>
    public static int Index()
    {
        if (StorageController.HasSave && StorageController.Part<IAPData>().IAPHistory.FirstLaunchUnixTime <= AttributionBegan)
            Preferences.SetInt(Key, 0);
        return Preferences.GetInt(Key);
    }
}
