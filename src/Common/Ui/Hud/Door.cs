namespace Hopreel.Common.Ui.Hud;

/// <summary>The entrance from the map to a feature. It opens at a certain player level. If there is nothing to open yet, it says "soon".</summary>
/// <param name="TextKey">Key of the feature's name in the language file.</param>
/// <param name="Opens">Opens the feature. Null if there is nothing to open yet.</param>
/// <param name="OpensAbove">The player's level must be above this one.</param>
public sealed record Door(string Icon, string TextKey, Action? Opens, Func<GameSettings, int> OpensAbove)
{
    /// <summary>The first player level at which it is open.</summary>
    public int Level => OpensAbove(GameController.Instance!.GameSettings) + 1;

    public bool IsOpen => Opens != null && GameController.Instance!.IsAbove(OpensAbove);

    /// <inheritdoc cref="MapIcon.Waits"/>
    public required Func<int> Waits { private get; init; }

    /// <inheritdoc cref="MapIcon.Holds"/>
    public required Func<int> Holds { private get; init; }

    /// <summary>
    /// The numbers for its badge: presents to collect, and other things such as news. Both are 0 while it is closed, and for a new player until their
    /// first spin.
    /// </summary>
    public (int Presents, int Others) Waiting => IsOpen && UIGameWindow.HasBadges ? (Waits(), Holds()) : default;

    bool IsHeldBack => GameController.Instance!.IsHeldBack(OpensAbove);

    /// <summary>Whether the feature's window opens before the level is reached, too. That window then says what is to come.</summary>
    public bool TellsWhenShut { get; init; }

    /// <summary>The text on the sign that hangs on it while it is closed.</summary>
    public string ShutSign => Opens == null || IsHeldBack ? Language.Get("HUD.Soon") : Language.Get("HUD.Level", Level);

    public void Enter()
    {
        if (Opens == null) UIInformationWindowPopup.TellComingSoon();
        else if (IsHeldBack) UIInformationWindowPopup.Tell("HUD.OpensNextVisit");
        else if (!IsOpen && !TellsWhenShut) UIInformationWindowPopup.Tell("HUD.OpensAt", Level);
        else Opens();
    }
}
