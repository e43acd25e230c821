namespace Hopreel.Game.Analytics;

/// <summary>What led the player here, as a number that the game server counts by.</summary>
public static class InstallReferrer
{
    /// <summary>An advertisement, the player's own idea, and the social network.</summary>
    const int Advertisement = 0, Organic = 1, SocialNetwork = 3;

    /// <summary>The social network's pages of games.</summary>
    const string AppPages = "apps.facebook.com";

    /// <summary>An advertisement's click has a longer name than this.</summary>
    const int LongestOtherClick = 8;

    // Players from before this moment were not asked where they came from: the end of 23 March 2023 at UTC+8.
    const int AttributionBegan = 1679673599;

    const string Key = "utmsource";

    /// <summary>Reads what the page that he has the game from has written on it. The first such text counts.</summary>
    public static void Note(string text)
    {
        if (text == "" || Preferences.HasKey(Key)) return;
        int index = Advertisement;
        foreach (string part in text.Split('&'))
        {
            index = part.Split('=') switch
            {
                ["utm_source", var source, ..] when source.Contains(AppPages) => SocialNetwork,
                ["utm_medium", var medium, ..] when medium.Contains("organic") || medium.Contains("(not%20set)") => Organic,
                ["gclid", var click, ..] when click.Length > LongestOtherClick => Advertisement,
                _ => index,
            };
        }
        Preferences.SetInt(Key, index);
    }

    /// <summary>Who came without such a text came by himself.</summary>
    public static int Index()
    {
        if (StorageController.HasSave && StorageController.Part<IAPData>().IAPHistory.FirstLaunchUnixTime <= AttributionBegan)
            Preferences.SetInt(Key, Advertisement);
        return Preferences.GetInt(Key, Organic);
    }
}
