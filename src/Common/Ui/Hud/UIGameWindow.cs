using Hopreel.Common.Ui.Tooltips;

namespace Hopreel.Common.Ui.Hud;

/// <summary>
/// The main HUD, always there on the map: counters, hearts and countdowns, the features' icons and the tabs. Popups live in
/// it, in front of its elements.
/// </summary>
public sealed partial class UIGameWindow : UIBaseWindow
{
    /// <summary>Seconds after which the tabs answer; until then features bring themselves up to date.</summary>
    const float TabsDelay = 1.5f;

    /// <summary>Seconds that the player has for himself when he is back on the map.</summary>
    const float TooltipDelay = 1.2f;

    /// <summary>The widest text of a bubble that stands at the foot of the fair: it leaves the notices and the way into the booth in sight.</summary>
    public const float TextBesideBooth = 260;

    static readonly PerRun<UIGameWindow?> live = new(() => null);

    BubbleTip? bubble;
    bool isHidden, hasSeenWindow;

    /// <summary>The one HUD, once the map stands.</summary>
    public static UIGameWindow? Instance => live.Value;

    /// <summary>Where rewards fly, in front of everything.</summary>
    public SceneObject TopContainerForFlyingTrans { get; } = new("Flying") { Anchor = Anchor.Fill };

    /// <summary>The features' icons, and those of sales and other passing things.</summary>
    public MapIcons Icons { get; } = new(MapParts.All.Icons);

    /// <summary>The features' goals, such as the running quest.</summary>
    public MapSigns Signs { get; } = new(MapParts.All.Signs) { Anchor = Anchor.Top, Y = SignY };

    public UICurrencyController CurrencyController { get; private set; } = null!;

    /// <summary>The hearts' counter, whose icon lives fly to.</summary>
    public UICurrencyItem Hearts { get; private set; } = null!;

    /// <summary>What a bubble tells about now.</summary>
    public SceneObject? Pointed => bubble.OrNull()?.Target;

    /// <summary>The player looks at it and at the map, and nothing is in front.</summary>
    public static bool IsWatched => Instance is { isHidden: false } && UIMainController.Instance.IsHomeInFront;

    /// <summary>Something that was collected arrives at its sign or tab. It is to be seen alone.</summary>
    public bool IsFilling => GetAllBelow<IFilling>().Exists(sign => sign.IsFilling);

    /// <summary>He looks, and nothing else tells him anything. Of what speaks up by itself there is one at a time.</summary>
    public static bool IsQuiet => IsCalm && !UIMainController.Instance.IsCovered;

    /// <summary>Something speaks to him, at the machine as on the map: a bubble, or a ribbon in front of everything.</summary>
    public static bool IsSpokenTo => Instance is { } hud && hud.bubble.Exists() || UIMainController.Instance.IsCovered;

    // A ribbon that hangs there makes way for a window, but hides goals that fill. What flies home is to be watched too.
    static bool IsCalm => IsWatched && !Instance!.bubble.Exists() && !Instance.IsFilling && Instance.TopContainerForFlyingTrans.Children.Count == 0;

    /// <summary>Whether red marks tell what waits where. Who has just come looks at the machine first.</summary>
    public static bool HasBadges => GameController.Instance!.GetSpinCount() > 0;

    /// <summary>
    /// Whether a window that nobody has asked for may open. There is one at most from when the player comes to the map until he plays again, and none
    /// takes minutes of a rainbow's luck from him.
    /// </summary>
    public static bool MayTell => Instance is { hasSeenWindow: false } && !GameController.Instance!.TimedRainbow.IsRunning;

    /// <summary>The same in this moment: he looks, and nothing else tells him anything.</summary>
    public static bool MayTellNow => MayTell && IsQuiet;

    /// <summary>Ends when a window may open that so many seconds of calm invite: whatever greets him on the map comes first.</summary>
    public static IEnumerator<Wait> WaitForCalm(float seconds) => WaitWhile(seconds, static () => IsCalm);

    /// <summary>The same for news that can wait until he comes back, if he has seen another window since he came.</summary>
    public static IEnumerator<Wait> WaitForTurn(float seconds) => WaitWhile(seconds, static () => IsCalm && MayTell);

    static IEnumerator<Wait> WaitWhile(float seconds, Func<bool> isSo)
    {
        for (float passed = 0; passed < seconds; passed = isSo() ? passed + App.Clock.Delta : 0) yield return Wait.Frame;
    }

    protected override bool StartsOpen => true;

    /// <summary>Asks before the game ends; the HUD itself never closes.</summary>
    public override void TryCloseWindowByEscapeButton() => UIMainController.Open<UIQuitGamePopup>();

    public void ShowHUD()
    {
        DisableAllBubbleTips();
        isHidden = false;
        hudElements.ShowElement();
        UpdateElements();
        App.After(TooltipDelay, TryShowTooltip);
    }

    /// <summary>Clears the view for a window. The counters stay, since its rewards fly there.</summary>
    public void HideHUD() => Hide(besideCounters);

    /// <summary>Takes all of it away.</summary>
    public void HideHUDElements() => Hide(hudElements);

    /// <summary>Lets a bubble point at something and tell about it. Asked for again, it closes.</summary>
    /// <param name="seconds">After which it goes by itself; a touch closes it in any case.</param>
    public void ShowBubble(SceneObject target, SceneObject content, float seconds = float.PositiveInfinity)
    {
        bool isShown = bubble.Exists() && bubble.Target == target;
        DisableAllBubbleTips();
        if (target is GoalSign sign) Signs.Bring(sign);
        if (!isShown) bubble = bubbles.Add(new BubbleTip(target, content) { SecondsLeft = seconds });
    }

    /// <summary>The same with a text.</summary>
    public void ShowBubble(SceneObject target, string textKey, float seconds = float.PositiveInfinity) =>
        ShowBubble(target, new Caption(textKey) { MaxWidth = IsWatched && target.WorldPosition.Y < 0 ? TextBesideBooth : BubbleTextWidth }, seconds);

    public void DisableAllBubbleTips() => bubble.OrNull()?.Close();

    /// <summary>Shows every number and countdown anew.</summary>
    public void UpdateElements()
    {
        CurrencyController.UpdateCurrencysCount();
        UpdateHeartsCount();
    }

    public void UpdateHeartsCount()
    {
        var game = GameController.Instance!;
        if (!game.IsProgressLoaded()) return;
        infinityLivesIcon.Active = game.IsInfiniteLives;
        heartsCount.Text = game.IsInfiniteLives ? "" : game.GetHearts().ToString();
        Hearts.ShowsPlus = HeartsTimeLeft() != null;
    }

    /// <summary>The feature that opens with just this level.</summary>
    public Door? OpenedBy(int level) => Icons.Doors.Concat(bottomMenu.Tabs.Select(tab => tab.Door)).FirstOrDefault(door => door.Opens != null && door.Level == level);

    public void EnableBottomSlideMenu(bool flag) => bottomMenu.Interactable = flag;

    protected override void CreateWindow()
    {
        base.CreateWindow();
        UIMainController.Instance.WindowClosing -= OnWindowClosing;
        UIMainController.Instance.Home = live.Value = this;
        App.After(TabsDelay, () => EnableBottomSlideMenu(true));
        var game = GameController.Instance!;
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
        App.Screen.Rests = UIMainController.Instance.IsHomeInFront;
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
        UIMainController.Instance.Home = live.Value = null;
        base.OnDestroy();
    }

    void Hide(UIElementBaseAnimation elements)
    {
        DisableAllBubbleTips();
        isHidden = true;
        elements.HideElement();
    }

    void TryShowTooltip()
    {
        if (IsDestroyed || !IsWatched || bubble.Exists()) return;
        if (IsQuiet) TooltipsController.ShowTooltip();
        else App.After(TooltipDelay, TryShowTooltip);
    }

    void OnHeartsChanged(ValueChangedArgs<int> change) => UpdateHeartsCount();

    void OnEffectChanged(bool runs) => UpdateElements();

    // To the next heart, or to the end of infinite lives.
    static int? HeartsTimeLeft()
    {
        var game = GameController.Instance!;
        return game.IsInfiniteLives ? game.GetInfinityLivesTimeLeft() : game.IsHeartsLimitReached() ? null : game.GetHeartRecoveryTimeLeft();
    }
}
