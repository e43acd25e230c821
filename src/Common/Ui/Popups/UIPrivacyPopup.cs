namespace Hopreel.Common.Ui.Popups;

/// <summary>What the game knows of the player, who else does, and how all of it goes. Keep it true.</summary>
public sealed class UIPrivacyPopup() : UIPagePopup("AcceptTerms.Privacy", "Privacy.End",
    ("icons/chest", "Privacy.Here"), ("icons/cloud-save", "Privacy.Server"), ("icons/edit", "Privacy.Notes"), ("icons/friends", "Privacy.Others"),
    ("icons/lock", "Privacy.GuestBook"), ("icons/no-ads", "Privacy.Ads"), ("icons/bin", "Privacy.Delete"))
{
    /// <summary>Where nobody else reaches the game server, some of it is simpler.</summary>
    protected override string Words(string key)
    {
        var settings = ResourceManager.GetGeneralSettings();
        if (settings.IsServerShared) return Language.Get(key, new Uri(settings.GetBaseURL()).Host);
        return Language.Get(Language.Has($"{key}.Alone") ? $"{key}.Alone" : key);
    }
}
