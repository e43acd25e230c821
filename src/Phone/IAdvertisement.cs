namespace Hopreel.Phone;

/// <summary>An ad network: it shows an ad over the game and tells what becomes of it.</summary>
public interface IAdvertisement
{
    /// <param name="report">Hears that it fails; or that it is displayed, perhaps clicked, and in the end hidden.</param>
    void Show(AdKind kind, Action<AdStatus> report);
}

/// <summary>One that the player has asked for, or a short one that he has not.</summary>
public enum AdKind { Rewarded, Interstitial }

public enum AdStatus { Failed, Displayed, Clicked, Hidden }
