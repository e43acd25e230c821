using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Tooltips;
using Hopreel.Game.Ads;
using Hopreel.Game.Slot.Statistics;
using Hopreel.Game.Slot.Wins;

namespace Hopreel.Game.Slot.View;

/// <summary>
/// The window of the slot machine. Shows what <see cref="Machine.SlotController"/> reports, and hides the machine's body during a mini-game.
/// </summary>
public sealed partial class UISlotMachinePopup : UIPopupWindow
{
    /// <summary>After this many seconds without a spin, the symbols in the middle row grow for a moment, one after another.</summary>
    const float IdleHintDelay = 6;

    /// <summary>Seconds between two symbols that grow one after another.</summary>
    const float SymbolDelay = .09f;

    /// <summary>
    /// The machine's scale at the booth on the map. The machine grows out of the booth when the window opens, and shrinks back when the window closes.
    /// </summary>
    const float BoothScale = .42f;

    /// <summary>Height of the booth on the map, where the machine appears and disappears.</summary>
    const float BoothY = -240;

    /// <summary>Seconds in which the machine grows out of the booth when the window opens.</summary>
    const float EmergeTime = .42f;

    /// <summary>Seconds in which the machine shrinks back into the booth when the window closes.</summary>
    const float ReturnTime = .2f;

    /// <summary>Seconds between one payline and the next when all are shown.</summary>
    const float LineDelay = .12f;

    /// <summary>Seconds in which the body disappears for a mini-game.</summary>
    const float HideTime = .14f;

    /// <summary>
    /// Seconds from a break, such as the end of a mini-game, until a short act (a show in place of an ad) may begin. Leaves time to celebrate a win.
    /// </summary>
    const float BreakDelay = 6;

    /// <summary>Seconds without a spin after which the player counts as pausing. Before that, they may be about to start the next spin.</summary>
    const float PauseTime = 1.2f;

    /// <summary>How many windows are open while nothing is in front of the machine: the HUD and the machine's window.</summary>
    const int WindowsAtMachine = 2;

    bool hadSuspense,
        bodyShown = true;
    float idleSeconds;

    /// <summary>
    /// Whether the player has a moment for something else: the reels stand still, nothing is celebrated, and no bubble, ribbon, window or act is in front.
    /// </summary>
    public bool IsQuiet =>
        slot.IsVisible && !slot.ReelsSpin && idleSeconds > PauseTime && !celebration.Exists() && !slot.IsCelebratingLevel && !UIGameWindow.IsMessageShown;

    public override void OpenWindow()
    {
        base.OpenWindow();
        slot.controls.LowerBetOnNewDay();
        MoveBody(1, 0, EmergeTime, Ease.OutBack);
        AudioManager.Instance.PlayGameMusic(map: false);
        AudioManager.PlayUISound("machine_in");
        MachineStatistics.Instance.OnWakeUpMachine();
        MachineStatistics.Instance.StartMachine();
        GameController.Instance.InvokeSlotMachineBodyChanged(true);
        ShowTotalWin();
        ShowLines();
        counts.Show();
    }

    public override void CloseWindow()
    {
        if (!IsWindowVisible())
            return;
        Report(new(PopupCallbackType.None));
        base.CloseWindow();
        MoveBody(BoothScale, BoothY, ReturnTime, Ease.InQuad);
        AudioManager.Instance.StopSpinLoopSound();
        // The player may be leaving while the last reel slows down.
        AudioManager.Instance.StopUISound("reel_breath");
        hadSuspense = false;
        AudioManager.Instance.PlayGameMusic(map: true);
        AudioManager.PlayUISound("machine_out");
        MachineStatistics.Instance.LeftMachine(MachineStatistics.ScreenClosed);
        ShowInterludeLater(PlayType.ILLevelQuit);
    }

    public override void ShowWindowImmediately()
    {
        base.ShowWindowImmediately();
        (body.Scale, body.Y) = (1, 0);
        ShowLines();
    }

    public override void HideWindowImmediately()
    {
        base.HideWindowImmediately();
        (body.Scale, body.Y) = (BoothScale, BoothY);
    }

    /// <summary>Hides the map while the machine fills the screen, so that the map is not rendered.</summary>
    public override void SwitchState(WindowState state)
    {
        base.SwitchState(state);
        if (App.Scenes.Current is { } map)
            map.Opacity = state == WindowState.Open ? 0 : 1;
    }

    protected override void CreateWindow()
    {
        base.CreateWindow();
        slot.StartSpinEvent += () =>
        {
            SetMood(BulbMood.Running, spinning: true);
            cabinet.WinShow.CloseWilds();
            share.Hide();
        };
        slot.ReelStopEvent += ShowReelStop;
        slot.SuspenseEvent += BeginSuspense;
        slot.EndSpinEvent += EndSpin;
        slot.AnyWinShowEvent += ShowWin;
        slot.GoldWinShowEvent += Celebrate;
        slot.CarrotWinShowEvent += CelebrateCarrots;
        slot.WinShowHurryEvent += CutShow;
        slot.WinShowCancelEvent += EndShow;
        slot.controls.BetRefusedEvent += () => UIMainController.Window<UIAskAdsPopup>().OpenPopup(_ => ShowInterludeLater(PlayType.ILOutOfMove));
    }

    protected override void OnEnable() => GameController.Instance.OnSlotMachineBodyShowChanged += ShowBody;

    protected override void OnDisable()
    {
        if (GameController.Instance is { } game)
            game.OnSlotMachineBodyShowChanged -= ShowBody;
    }

    protected override void OnDestroy()
    {
        // Unloads the machine's own pictures, because the player may have changed to another machine, which does not need them.
        if (!App.Current.HasQuit)
            App.Art.Unload(slot.settings.Pictures);
        base.OnDestroy();
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        idleSeconds = slot.ReelsSpin || !bodyShown ? 0 : idleSeconds + App.Clock.Delta;
        // Explains the rainbow effect here, because the player's first rainbow begins at the slot machine, with a new level.
        if (counts.Rainbow.Active && IsQuiet && TooltipsController.TryMarkAsTold(SlotFeature.RainbowTip))
            UIGameWindow.Instance!.ShowBubble(counts.Rainbow, SlotFeature.RainbowTip);
        if (idleSeconds < IdleHintDelay)
            return;
        idleSeconds = 0;
        // A quest, a season or a rainbow may have ended since the last spin.
        counts.Show();
        cabinet.WinPanel.UpdateWish();
        for (int i = 0; i < reels.Length; i++)
            App.After(i * SymbolDelay, reels[i].SymbolAt(1).PuffUp);
    }

    // Shows for a moment the paylines that the player bets on.
    void ShowLines()
    {
        int line = 0;
        foreach (var seen in cabinet.Lines.GetAllInChildren<SlotLineRenderer>(includeInactive: true))
            if (line < slot.controls.SelectedLinesCount)
                seen.LineBurn(line++ * LineDelay);
            else
                seen.LineFlashing(false);
    }

    void MoveBody(float scale, float y, float seconds, Ease ease)
    {
        body.KillTweens();
        // Resets X, because the celebration of a win may have been shaking the body.
        body.X = 0;
        body.ScaleTo(scale, seconds).Ease(ease);
        body.MoveYTo(y, seconds).Ease(ease);
    }

    void ShowBody(bool shown)
    {
        if (shown == bodyShown)
            return;
        bodyShown = shown;
        body.KillTweens();
        if (!shown)
        {
            body.ScaleTo(.85f, HideTime).Ease(Ease.InQuad);
            body.FadeTo(0, HideTime).OnComplete(() => body.Active = false);
            return;
        }
        ShowInterludeLater(PlayType.ILLevelComplete);
        (body.Active, body.Opacity, body.Position, body.Scale) = (true, 1, Vector2.Zero, .85f);
        body.ScaleTo(1, .3f).Ease(Ease.OutBack);
    }

    // Shows a short act after some seconds. Does nothing if the player has meanwhile started a
    // spin, opened a window, or moved between the machine and the map, or if a free spin is running.
    void ShowInterludeLater(PlayType placement)
    {
        int spins = GameController.Instance.GetSpinCount();
        App.After(BreakDelay, () =>
        {
            bool isHere = IsWindowVisible();
            bool isAlone =
                UIMainController.Instance.WindowCountInQueue() == (isHere ? WindowsAtMachine : 1) && UIGameWindow.Instance is not { IsFilling: true };
            if (isAlone && !slot.ReelsSpin && isHere == placement is not PlayType.ILLevelQuit && GameController.Instance.GetSpinCount() == spins)
                AdvertisementManager.Instance.ShowInterlude(placement);
        });
    }

    void SetMood(BulbMood mood, bool spinning)
    {
        cabinet.Mood = mood;
        spinButton.IsSpinning = spinning;
    }

    // Ends automatic spins first, because they would use up the player's carrots behind the window.
    void OpenPayTable()
    {
        slot.controls.ResetAutoSpinsMode();
        UIMainController.Open<UIPayTablePopup>();
    }

    void EndSpin()
    {
        SetMood(BulbMood.Calm, spinning: false);
        if (!slot.winController.HasAnyWinn())
            cabinet.WinPanel.ShowLoss(hadSuspense);
        hadSuspense = false;
        counts.ShowAdded();
    }

    void BeginSuspense(int reel)
    {
        hadSuspense = true;
        cabinet.BeginSuspense(reel);
        cabinet.WinShow.BlinkSymbols(slot.UndecidedLines.SelectMany(line => line.rayCasters.Take(reel)).Distinct());
        AudioManager.PlayUISound("reel_breath");
    }

    void ShowReelStop(int reel)
    {
        cabinet.EndSuspense();
        cabinet.WinShow.Clear();
        AudioManager.Instance.StopUISound("reel_breath");
        cabinet.ShakeForStop(reel);
        reels[reel].SquashTiles();
        if (reel != slot.DdaController.WildReel)
            return;
        cabinet.WinShow.ExpandWild(reel);
        AudioManager.PlayUISound("rewardshow");
    }
}
