namespace Hopreel.Game.Analytics;

/// <summary>Tells how the player found the game, for the game server's statistics.</summary>
public static class InstallReferrer
{
    /// <summary>The player found the game through an advertisement, or the referrer text does not tell how.</summary>
    const int Advertisement = 0;

    /// <summary>The player found the game without an advertisement.</summary>
    const int Organic = 1;

    /// <summary>The player found the game through the social network.</summary>
    const int SocialNetwork = 3;

    /// <summary>Address of the social network's pages for games.</summary>
    const string AppPages = "apps.facebook.com";

    /// <summary>Click IDs of advertisements are longer than this.</summary>
    const int MaxOtherClickIdLength = 8;

    // The end of 24 March 2023 at UTC+8, as Unix time. Players who began before that all get the same number, because the game did not record yet how
    // players found it.
    const int AttributionBegan = 1679673599;

    const string Key = "utmsource",
        TextKey = "referrer";

    /// <summary>A longer referrer text is not kept, because the game server does not store large events.</summary>
    const int MaxTextLength = 300;

    /// <summary>The referrer text, which also names the campaign, such as "utm_source=news&amp;utm_campaign=autumn". Empty if there was none.</summary>
    public static string Text => Preferences.GetString(TextKey);

    /// <summary>Reads the referrer text that the download page has passed to the game. Only the first text counts.</summary>
    public static void ReadReferrer(string text)
    {
        if (text == "" || Preferences.HasKey(Key))
            return;
        int number = Advertisement;
        foreach (string part in text.Split('&'))
        {
            number = part.Split('=') switch
            {
                ["utm_source", var source, ..] when source.Contains(AppPages) => SocialNetwork,
                ["utm_medium", var medium, ..] when medium.Contains("organic") || medium.Contains("(not%20set)") => Organic,
                ["gclid", var click, ..] when click.Length > MaxOtherClickIdLength => Advertisement,
                _ => number,
            };
        }
        Preferences.SetInt(Key, number);
        if (text.Length <= MaxTextLength)
            Preferences.SetString(TextKey, text);
    }

    /// <summary>
    /// Returns the number that tells how the player found the game. Players without a referrer text count as organic, unless they began before
    /// <see cref="AttributionBegan"/>.
    /// </summary>
    public static int GetSourceNumber()
    {
        if (StorageController.HasSave && StorageController.Part<IAPData>().IAPHistory.FirstLaunchUnixTime <= AttributionBegan)
            Preferences.SetInt(Key, Advertisement);
        return Preferences.GetInt(Key, Organic);
    }
}
