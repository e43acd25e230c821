namespace Hopreel.Phone;

/// <summary>An ad network: shows an ad in front of the game and reports what happens to it.</summary>
public interface IAdvertisement
{
    /// <param name="report">Called with Failed; or with Displayed, perhaps Clicked, and finally Hidden.</param>
    void Show(AdKind kind, Action<AdStatus> report);
}

/// <summary>Rewarded: the player has asked for the ad. Interstitial: a short ad that they have not asked for.</summary>
public enum AdKind
{
    Rewarded,
    Interstitial,
}

public enum AdStatus
{
    Failed,
    Displayed,
    Clicked,
    Hidden,
}
