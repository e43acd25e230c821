namespace Hopreel.Common.Ui.Hud;

/// <summary>The entrance from the map to a feature. It opens at a certain player level. If the feature has no window yet, the entrance says "soon".</summary>
/// <param name="TextKey">Key of the feature's name in the language file.</param>
/// <param name="OpenWindow">Opens the feature's window. Null if there is none yet.</param>
/// <param name="OpensAbove">Returns the player level above which the feature is open.</param>
public sealed record FeatureEntrance(string Icon, string TextKey, Action? OpenWindow, Func<GameSettings, int> OpensAbove)
{
    /// <summary>The first player level at which the feature is open.</summary>
    public int OpensAtLevel => OpensAbove(GameController.Instance.GameSettings) + 1;

    public bool IsOpen => OpenWindow != null && GameController.Instance.IsFeatureOpen(OpensAbove);

    /// <inheritdoc cref="MapIcon.PresentCount"/>
    public required Func<int> PresentCount { private get; init; }

    /// <inheritdoc cref="MapIcon.NewsCount"/>
    public required Func<int> NewsCount { private get; init; }

    /// <summary>
    /// The numbers for the feature's badge: presents to collect, and other things such as news. Both are 0 while the feature is closed, and for a new player
    /// until their first spin.
    /// </summary>
    public (int Presents, int News) BadgeCounts => IsOpen && UIGameWindow.HasBadges ? (PresentCount(), NewsCount()) : default;

    bool IsHeldBack => GameController.Instance.IsHeldBack(OpensAbove);

    /// <inheritdoc cref="MapIcon.ShouldShow"/>
    public Func<bool> ShouldShow { get; init; } = () => true;

    /// <summary>Whether the player can open the feature's window even before they reach its level. The window then says what is to come.</summary>
    public bool OpensWhenLocked { get; init; }

    /// <summary>The text on the feature's icon while the feature is closed.</summary>
    public string LockedText => OpenWindow == null || IsHeldBack ? Language.Get("HUD.Soon") : Language.Get("HUD.Level", OpensAtLevel);

    public void Enter()
    {
        if (OpenWindow == null)
            UIInformationWindowPopup.TellComingSoon();
        else if (IsHeldBack)
            UIInformationWindowPopup.Tell("HUD.OpensNextVisit");
        else if (!IsOpen && !OpensWhenLocked)
            UIInformationWindowPopup.Tell("HUD.OpensAt", Language.Get(TextKey), OpensAtLevel);
        else
            OpenWindow();
    }
}
