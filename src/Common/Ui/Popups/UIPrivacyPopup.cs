namespace Hopreel.Common.Ui.Popups;

/// <summary>
/// The privacy policy: what the game knows about the player, who else knows it, and how to delete it. When the game changes, change the texts too, so that
/// they stay true.
/// </summary>
public sealed class UIPrivacyPopup()
    : UIPagePopup(
        "AcceptTerms.Privacy",
        "Privacy.End",
        ("icons/chest", "Privacy.Here"),
        ("icons/cloud-save", "Privacy.Server"),
        ("icons/edit", "Privacy.Notes"),
        ("icons/friends", "Privacy.Others"),
        ("icons/lock", "Privacy.GuestBook"),
        ("icons/no-ads", "Privacy.Ads"),
        ("icons/bin", "Privacy.Delete")
    )
{
    /// <summary>If no other computer can reach the game server, some of the texts are simpler.</summary>
    protected override string GetText(string key)
    {
        var settings = ResourceManager.GetGeneralSettings();
        if (settings.IsServerShared)
            return Language.Get(key, new Uri(settings.GetBaseURL()).Host);
        return Language.Get(Language.Has($"{key}.Alone") ? $"{key}.Alone" : key);
    }
}
