using Hopreel.Common.Ui.Tooltips;

namespace Hopreel.Common.Ui.Hud;

/// <summary>
/// The HUD, which is always open on the map: counters, hearts, countdowns, the features' icons and the tabs. Popups are its children and lie in front
/// of its elements.
/// </summary>
public sealed partial class UIGameWindow : UIBaseWindow
{
    /// <summary>Seconds after the start of the map until the tabs react to taps. In that time, the features update themselves.</summary>
    const float TabsDelay = 1.5f;

    /// <summary>Seconds between the player's return to the map and a tooltip.</summary>
    const float TooltipDelay = 1.2f;

    /// <summary>
    /// Maximum width of a bubble's text in the lower half of the map. A wider bubble would hide the notice board or the entrance of the slot machine's booth.
    /// </summary>
    public const float MaxTextWidthBesideBooth = 260;

    static readonly PerRun<UIGameWindow?> instance = new(() => null);

    BubbleTip? bubble;
    bool isHidden;

    /// <summary>The only HUD. Null while there is no map.</summary>
    public static UIGameWindow? Instance => instance.Value;

    /// <summary>Holds the rewards that fly to their counters, in front of the HUD and its popups.</summary>
    public SceneObject TopContainerForFlyingTrans { get; } = new("Flying") { Anchor = Anchor.Fill };

    /// <summary>The features' icons, and temporary ones such as that of a sale.</summary>
    public MapIcons Icons { get; } = new(MapParts.All.Icons);

    /// <summary>The features' goals, such as the current quest.</summary>
    public MapSigns Signs { get; } = new(MapParts.All.Signs) { Anchor = Anchor.Top, Y = SignY };

    public UICurrencyController CurrencyController { get; private set; } = null!;

    /// <summary>The counter of hearts. Won lives fly to its icon.</summary>
    public UICurrencyItem Hearts { get; private set; } = null!;

    /// <summary>The object that a bubble points at. Null if there is no bubble.</summary>
    public SceneObject? BubbleTarget => bubble.OrNull()?.Target;

    /// <summary>Whether there are badges on the map. A new player gets none until their first spin, so that they look at the machine first.</summary>
    public static bool HasBadges => GameController.Instance.GetSpinCount() > 0;

    protected override bool StartsOpen => true;

    /// <summary>Asks whether to quit the game. The HUD itself never closes.</summary>
    public override void TryCloseWindowByEscapeButton()
    {
        if (bubble.Exists())
            DisableAllBubbleTips();
        else
            UIMainController.Open<UIQuitGamePopup>();
    }

    public void ShowHUD()
    {
        DisableAllBubbleTips();
        hudElements.ShowElement();
        // Set after the elements have been shown, because collected symbols fly to them as soon as the map is visible. A window that greets the player in this
        // frame comes first.
        isHidden = false;
        UpdateElements();
        Run(ShowTooltip());
    }

    /// <summary>Hides the HUD behind a window, except for the counters, because the window's rewards fly there.</summary>
    public void HideHUD() => Hide(besideCounters);

    /// <summary>Hides the HUD with its counters.</summary>
    public void HideHUDElements() => Hide(hudElements);

    /// <summary>Opens a bubble that points at an object and explains it. If that object's bubble is open already, closes it instead.</summary>
    /// <param name="seconds">Seconds until the bubble closes by itself. A touch closes it in any case.</param>
    /// <param name="replaces">Whether the new bubble replaces an open one of that object.</param>
    public void ShowBubble(SceneObject target, SceneObject content, float seconds = float.PositiveInfinity, bool replaces = false)
    {
        bool isShown = !replaces && bubble.Exists() && bubble.Target == target;
        DisableAllBubbleTips();
        if (target is GoalSign sign)
            Signs.ShowNow(sign);
        if (!isShown)
            bubble = bubbles.Add(new BubbleTip(target, content) { SecondsLeft = seconds });
    }

    /// <summary>Opens a bubble with a text of the language file.</summary>
    public void ShowBubble(SceneObject target, string textKey, float seconds = float.PositiveInfinity) =>
        ShowBubble(target, new Caption(textKey) { MaxWidth = IsMapVisible && target.WorldPosition.Y < 0 ? MaxTextWidthBesideBooth : BubbleTextWidth }, seconds);

    public void DisableAllBubbleTips() => bubble.OrNull()?.Close();

    /// <summary>Updates the counters of currencies and hearts.</summary>
    public void UpdateElements()
    {
        CurrencyController.UpdateCurrencysCount();
        UpdateHeartsCount();
    }

    public void UpdateHeartsCount()
    {
        var game = GameController.Instance;
        if (!game.IsProgressLoaded())
            return;
        infinityLivesIcon.Active = game.IsInfiniteLives;
        heartsCount.Text = game.IsInfiniteLives ? "" : game.GetHearts().ToString();
        Hearts.ShowsPlus = HeartsTimeLeft() != null;
    }

    /// <summary>Returns the feature that opens at exactly this level, or null.</summary>
    public FeatureEntrance? FindFeatureOpeningAt(int level) =>
        Icons
            .Entrances.Concat(bottomMenu.Tabs.Select(tab => tab.Entrance))
            .FirstOrDefault(entrance => entrance.OpenWindow != null && entrance.OpensAtLevel == level);

    public void EnableBottomSlideMenu(bool flag) => bottomMenu.Interactable = flag;

    protected override void CreateWindow()
    {
        base.CreateWindow();
        UIMainController.Instance.Home = instance.Value = this;
        App.After(TabsDelay, () => EnableBottomSlideMenu(true));
        var game = GameController.Instance;
        game.ProgressLoaded += UpdateElements;
        game.HeartsChanged += OnHeartsChanged;
        game.OnIsInfiniteLivesChange += OnEffectChanged;
        game.SoftResetBegins += UIMainController.Instance.CloseAllWindowByEscape;
        game.OnSoftReset += UpdateElements;
        UIMainController.Instance.WindowClosing += OnWindowClosing;
        bottomMenu.OnFocus(BottomMenu.Map);
        UpdateElements();
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        App.Screen.AllowsSkippedFrames = UIMainController.Instance.IsHomeInFront;
        sides.Width = App.Screen.VisibleSize.X - Screen.CanvasWidth;
    }

    protected override void OnDestroy()
    {
        if (GameController.Instance is { } game)
        {
            game.ProgressLoaded -= UpdateElements;
            game.HeartsChanged -= OnHeartsChanged;
            game.OnIsInfiniteLivesChange -= OnEffectChanged;
            game.SoftResetBegins -= UIMainController.Instance.CloseAllWindowByEscape;
            game.OnSoftReset -= UpdateElements;
        }
        UIMainController.Instance.WindowClosing -= OnWindowClosing;
        UIMainController.Instance.Home = instance.Value = null;
        base.OnDestroy();
    }

    void Hide(UIElementBaseAnimation elements)
    {
        DisableAllBubbleTips();
        isHidden = true;
        elements.HideElement();
    }

    // Shows a tooltip once the map has been quiet for a while. News that waits for a shorter time, such as that of the season pass, comes first. Gives up if
    // the player has opened something else by then.
    IEnumerator<Wait> ShowTooltip()
    {
        yield return Wait.For(Run(WaitUntilTrueFor(TooltipDelay, () => IsQuiet || !IsMapVisible || bubble.Exists())));
        if (IsQuiet)
            TooltipsController.ShowTooltip();
    }

    void OnHeartsChanged(ValueChangedArgs<int> change) => UpdateHeartsCount();

    void OnEffectChanged(bool runs) => UpdateElements();

    // Returns the seconds until the next heart or until the end of infinite lives. Null if the player has all hearts.
    static int? HeartsTimeLeft()
    {
        var game = GameController.Instance;
        return game.IsInfiniteLives ? game.GetInfinityLivesTimeLeft()
            : game.IsHeartsLimitReached() ? null
            : game.GetHeartRecoveryTimeLeft();
    }
}
