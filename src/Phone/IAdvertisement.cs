namespace Hopreel.Phone;

/// <summary>An ad network: shows an ad in front of the game and reports what happens to it.</summary>
public interface IAdvertisement
{
    /// <param name="report">
    /// Called only with Failed if no ad can be shown. Otherwise called with Displayed, with Clicked if the player clicks on the ad, and finally with Hidden.
    /// </param>
    void Show(AdKind kind, Action<AdStatus> report);
}

public enum AdKind
{
    /// <summary>An ad that the player has asked for, to get a reward.</summary>
    Rewarded,

    /// <summary>A short ad that the player has not asked for.</summary>
    Interstitial,
}

public enum AdStatus
{
    Failed,
    Displayed,
    Clicked,
    Hidden,
}
