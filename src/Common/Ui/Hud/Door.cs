namespace Hopreel.Common.Ui.Hud;

/// <summary>The way from the map into a feature. It opens with a level, and as long as it leads nowhere it says "soon".</summary>
/// <param name="TextKey">What the feature is called.</param>
/// <param name="Opens">Null as long as there is nothing to open.</param>
/// <param name="OpensAbove">The player's level has to be above this.</param>
public sealed record Door(string Icon, string TextKey, Action? Opens, Func<GameSettings, int> OpensAbove)
{
    /// <summary>The level that opens it.</summary>
    public int Level => OpensAbove(GameController.Instance!.GameSettings) + 1;

    public bool IsOpen => Opens != null && GameController.Instance!.IsAbove(OpensAbove);

    /// <inheritdoc cref="MapIcon.Waits"/>
    public required Func<int> Waits { private get; init; }

    /// <inheritdoc cref="MapIcon.Holds"/>
    public required Func<int> Holds { private get; init; }

    /// <summary>What its badge tells of. Nothing waits behind what is shut, and who has just come looks at the machine first.</summary>
    public (int Presents, int Others) Waiting => IsOpen && UIGameWindow.HasBadges ? (Waits(), Holds()) : default;

    bool IsHeldBack => GameController.Instance!.IsHeldBack(OpensAbove);

    /// <summary>What it opens can be looked at before, and says itself what is to come.</summary>
    public bool TellsWhenShut { get; init; }

    /// <summary>What hangs on it while it is shut.</summary>
    public string ShutSign => Opens == null || IsHeldBack ? Language.Get("HUD.Soon") : Language.Get("HUD.Level", Level);

    public void Enter()
    {
        if (Opens == null) UIInformationWindowPopup.TellComingSoon();
        else if (IsHeldBack) UIInformationWindowPopup.Tell("HUD.OpensNextVisit");
        else if (!IsOpen && !TellsWhenShut) UIInformationWindowPopup.Tell("HUD.OpensAt", Level);
        else Opens();
    }
}
