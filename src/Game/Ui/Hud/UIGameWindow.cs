namespace Hopreel.Game.Ui.Hud;

/// <summary>
/// The main HUD, always there on the map: counters, hearts and countdowns, the features' icons and the tabs. Popups live in
/// it, in front of its elements.
/// </summary>
public sealed partial class UIGameWindow : UIBaseWindow, ILocalize
{
    const float CountdownPeriod = 1;

    /// <summary>Where rewards fly, in front of everything.</summary>
    public SceneObject TopContainerForFlyingTrans { get; } = new("Flying") { Anchor = Anchor.Fill };

    public UICurrencyController CurrencyController { get; private set; } = null!;

    /// <summary>The hearts' counter, whose icon lives fly to.</summary>
    public UICurrencyItem Hearts { get; private set; } = null!;

    protected override bool StartsOpen => true;

    /// <summary>Asks before the game ends; the HUD itself never closes.</summary>
    public override void TryCloseWindowByEscapeButton() => UIMainController.Instance.ShowQuitGameWindow();

    /// <summary>Takes in a window that was made on request.</summary>
    public void AddUIBaseWindowToDict(UIBaseWindow window) => AddChildPopup(window);

    public void ShowHUD()
    {
        if (GameController.Instance is { } game) game.IsGameHudHided = false;
        hudElements.ShowElement();
        UpdateElements();
    }

    /// <summary>Clears the view for a window. The counters stay, since its rewards fly there.</summary>
    public void HideHUD() => Hide(besideCounters);

    /// <summary>Takes all of it away.</summary>
    public void HideHUDElements() => Hide(hudElements);

    /// <summary>Shows every number and countdown anew.</summary>
    public void UpdateElements()
    {
        CurrencyController.UpdateCurrencysCount();
        UpdateHeartsCount();
        UpdateInfinityCollect();
    }

    /// <summary>Full, or a countdown: to the next heart, or to the end of infinite lives.</summary>
    public void UpdateHeartsCount()
    {
        if (GameController.Instance is not { } game || !game.IsProgressLoaded()) return;
        infinityLivesIcon.Active = game.IsInfiniteLives;
        Hearts.SetText(game.IsInfiniteLives ? "" : game.GetHearts().ToString());
        bool full = !game.IsInfiniteLives && game.IsHeartsLimitReached();
        Hearts.ShowsPlus = !full;
        if (full)
        {
            heartsUpdater.StopUpdater();
            heartsTimer.Text = Language.Get("HUD.HeartsFull");
            return;
        }
        Follow(heartsUpdater, heartsTimer, () => game.IsInfiniteLives ? game.GetInfinityLivesTimeLeft() : game.GetHeartRecoveryTimeLeft());
    }

    public void EnableBottomSlideMenu(bool flag) => bottomMenu.Interactable = flag;

    /// <summary>Minutes and seconds, with all hours before them when there are any.</summary>
    public static string GetTimeFormat(int seconds)
    {
        seconds = Math.Max(0, seconds);
        return seconds < 3600 ? $"{seconds / 60:00}:{seconds % 60:00}" : $"{seconds / 3600:00}:{seconds / 60 % 60:00}:{seconds % 60:00}";
    }

    protected override void CreateWindow()
    {
        base.CreateWindow();
        if (GameController.Instance is not { } game) return;
        game.GameUI = this;
        game.ProgressLoaded += OnProgressLoaded;
        game.HeartsChanged += OnHeartsChanged;
        game.OnIsInfiniteLivesChange += OnInfiniteLivesChanged;
        game.OnSoftReset += UpdateElements;
        bottomMenu.ResetMenu();
        UpdateElements();
    }

    protected override void OnDestroy()
    {
        if (GameController.Instance is { } game)
        {
            game.ProgressLoaded -= OnProgressLoaded;
            game.HeartsChanged -= OnHeartsChanged;
            game.OnIsInfiniteLivesChange -= OnInfiniteLivesChanged;
            game.OnSoftReset -= UpdateElements;
            if (game.GameUI == this) game.GameUI = null;
        }
        base.OnDestroy();
    }

    static void Hide(UIElementBaseAnimation elements)
    {
        if (GameController.Instance is { } game) game.IsGameHudHided = true;
        elements.HideElement();
    }

    void OnProgressLoaded(GameEventArgs args) => UpdateElements();

    void OnHeartsChanged(ValueChangedArgs<int> change) => UpdateHeartsCount();

    void OnInfiniteLivesChanged(bool infinite) => UpdateHeartsCount();

    void ILocalize.OnLanguageSwitch() => UpdateHeartsCount();

    void UpdateInfinityCollect()
    {
        if (GameController.Instance is not { } game) return;
        doubleCollect.Active = game.DoubleChip.SecondsLeft > 0;
        if (!doubleCollect.Active) return;
        Follow(doubleCollectUpdater, doubleCollectText, () =>
        {
            int left = game.GetInfinityDoubleCollectLeft();
            if (left > 0) return left;
            doubleCollect.Active = false;
            doubleCollectUpdater.StopUpdater();
            return 0;
        });
    }

    static void Follow(UIUpdater updater, Label text, Func<int> secondsLeft)
    {
        void Show() => text.Text = GetTimeFormat(secondsLeft());
        Show();
        updater.StartUpdater(Show, CountdownPeriod);
    }
}
