namespace Hopreel.Common.Ui.Hud;

/// <summary>The entrance from the map to a feature. It opens at a certain player level. If there is nothing to open yet, it says "soon".</summary>
/// <param name="TextKey">Key of the feature's name in the language file.</param>
/// <param name="OpenWindow">Opens the feature. Null if there is nothing to open yet.</param>
/// <param name="OpensAbove">The player's level must be above this one.</param>
public sealed record FeatureEntrance(string Icon, string TextKey, Action? OpenWindow, Func<GameSettings, int> OpensAbove)
{
    /// <summary>The first player level at which it is open.</summary>
    public int OpensAtLevel => OpensAbove(GameController.Instance!.GameSettings) + 1;

    public bool IsOpen => OpenWindow != null && GameController.Instance!.IsFeatureOpen(OpensAbove);

    /// <inheritdoc cref="MapIcon.PresentCount"/>
    public required Func<int> PresentCount { private get; init; }

    /// <inheritdoc cref="MapIcon.NewsCount"/>
    public required Func<int> NewsCount { private get; init; }

    /// <summary>
    /// The numbers for its badge: presents to collect, and other things such as news. Both are 0 while it is closed, and for a new player until their
    /// first spin.
    /// </summary>
    public (int Presents, int News) BadgeCounts => IsOpen && UIGameWindow.HasBadges ? (PresentCount(), NewsCount()) : default;

    bool IsHeldBack => GameController.Instance!.IsHeldBack(OpensAbove);

    /// <summary>Whether the feature's window opens before the level is reached, too. That window then says what is to come.</summary>
    public bool OpensWhenLocked { get; init; }

    /// <summary>The text on the sign that hangs on it while it is closed.</summary>
    public string LockedText => OpenWindow == null || IsHeldBack ? Language.Get("HUD.Soon") : Language.Get("HUD.Level", OpensAtLevel);

    public void Enter()
    {
        if (OpenWindow == null)
            UIInformationWindowPopup.TellComingSoon();
        else if (IsHeldBack)
            UIInformationWindowPopup.Tell("HUD.OpensNextVisit");
        else if (!IsOpen && !OpensWhenLocked)
            UIInformationWindowPopup.Tell("HUD.OpensAt", OpensAtLevel);
        else
            OpenWindow();
    }
}
