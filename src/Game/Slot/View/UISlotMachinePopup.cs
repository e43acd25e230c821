using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Tooltips;
using Hopreel.Game.Ads;
using Hopreel.Game.Slot.Statistics;
using Hopreel.Game.Slot.Wins;

namespace Hopreel.Game.Slot.View;

/// <summary>The slot screen: shows what the machine tells, and hides its body while a mini-game is played.</summary>
public sealed partial class UISlotMachinePopup : UIPopupWindow
{
    /// <summary>Seconds after which the symbols on the line puff themselves up, and from one to the next.</summary>
    const float RestTime = 6, Wave = .09f;

    /// <summary>The machine grows out of the map's booth, and goes back into it.</summary>
    const float BoothScale = .42f, BoothY = -240, EmergeTime = .42f, ReturnTime = .2f;

    /// <summary>Seconds from one line to the next when all are shown.</summary>
    const float LineDelay = .12f;

    /// <summary>Seconds in which it makes way for a mini-game.</summary>
    const float HideTime = .14f;

    /// <summary>Seconds in which a win may still be celebrated, before the player is seen to rest.</summary>
    const float BreakDelay = 6;

    /// <summary>Seconds after which the player is not about to spin again at once.</summary>
    const float Breath = 1.2f;

    bool heldBreath, bodyShown = true;
    float rested;

    /// <summary>The player has a moment for something else: nothing turns, is celebrated, speaks to him or lies in front.</summary>
    public bool IsQuiet =>
        IsWindowVisible() && !slot.ReelsSpin && rested > Breath && !celebration.Exists() && !slot.IsCelebrated && !UIGameWindow.IsSpokenTo
        && UIMainController.Instance.WindowCountInQueue() == 2;

    public override void OpenWindow()
    {
        base.OpenWindow();
        slot.controls.BeginDay();
        MoveBody(1, 0, EmergeTime, Ease.OutBack);
        AudioManager.Instance!.PlayGameMusic(map: false);
        AudioManager.PlayUISound("machine_in");
        MachineStatistics.Instance!.OnWakeUpMachine();
        MachineStatistics.Instance.StartMachine();
        GameController.Instance!.InvokeSlotMachineBodyChanged(true);
        TellWin();
        ShowLines();
        counts.Show();
    }

    public override void CloseWindow()
    {
        if (!IsWindowVisible()) return;
        Report(new(PopupCallbackType.None));
        base.CloseWindow();
        MoveBody(BoothScale, BoothY, ReturnTime, Ease.InQuad);
        AudioManager.Instance!.StopSpinLoopSound();
        AudioManager.Instance!.PlayGameMusic(map: true);
        AudioManager.PlayUISound("machine_out");
        MachineStatistics.Instance!.LeftMachine(completed: true, MachineStatistics.ScreenClosed);
        Rest(PlayType.ILLevelQuit);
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

    /// <summary>Nothing behind is drawn while the machine fills the screen.</summary>
    public override void SwitchState(WindowState state)
    {
        base.SwitchState(state);
        if (App.Scenes.Current is { } map) map.Opacity = state == WindowState.Open ? 0 : 1;
    }

    protected override void CreateWindow()
    {
        base.CreateWindow();
        slot.StartSpinEvent += () =>
        {
            SetMood(BulbMood.Running, spinning: true);
            cabinet.WinShow.CloseWilds();
            share.Leave();
        };
        slot.ReelStopEvent += Knock;
        slot.HoldBreathEvent += HoldBreath;
        slot.EndSpinEvent += EndSpin;
        slot.AnyWinShowEvent += ShowWin;
        slot.GoldWinShowEvent += Celebrate;
        slot.CarrotWinShowEvent += CelebrateCarrots;
        slot.WinShowHurryEvent += CutShow;
        slot.WinShowCancelEvent += EndShow;
        slot.controls.BetRefusedEvent += () => UIMainController.Window<UIAskAdsPopup>().OpenPopup(_ => Rest(PlayType.ILOutOfMove));
    }

    protected override void OnEnable() => GameController.Instance!.OnSlotMachineBodyShowChanged += ShowBody;

    protected override void OnDisable()
    {
        if (GameController.Instance is { } game) game.OnSlotMachineBodyShowChanged -= ShowBody;
    }

    protected override void OnDestroy()
    {
        // Another machine takes its place.
        if (!App.Current.HasQuit) App.Art.Forget(slot.settings.Pictures);
        base.OnDestroy();
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        rested = slot.ReelsSpin || !bodyShown ? 0 : rested + App.Clock.Delta;
        // The first one begins here, with a new level.
        if (counts.Rainbow.Active && IsQuiet && TooltipsController.Note(SlotFeature.RainbowTip)) UIGameWindow.Instance!.ShowBubble(counts.Rainbow, SlotFeature.RainbowTip);
        if (rested < RestTime) return;
        rested = 0;
        for (int i = 0; i < reels.Length; i++) App.After(i * Wave, reels[i].SymbolAt(1).PuffUp);
    }

    // So that one knows where symbols count.
    void ShowLines()
    {
        int line = 0;
        foreach (var seen in cabinet.Lines.GetAllBelow<SlotLineRenderer>(inactiveToo: true))
            if (line < slot.controls.SelectedLinesCount) seen.LineBurn(line++ * LineDelay);
            else seen.LineFlashing(false);
    }

    void MoveBody(float scale, float y, float seconds, Ease ease)
    {
        body.KillTweens();
        // A win may have been shaking it.
        body.X = 0;
        body.ScaleTo(scale, seconds).Ease(ease);
        body.MoveYTo(y, seconds).Ease(ease);
    }

    void ShowBody(bool shown)
    {
        if (shown == bodyShown) return;
        bodyShown = shown;
        body.KillTweens();
        if (!shown)
        {
            body.ScaleTo(.85f, HideTime).Ease(Ease.InQuad);
            body.FadeTo(0, HideTime).OnComplete(() => body.Active = false);
            return;
        }
        Rest(PlayType.ILLevelComplete);
        (body.Active, body.Opacity, body.Position, body.Scale) = (true, 1, Vector2.Zero, .85f);
        body.ScaleTo(1, .3f).Ease(Ease.OutBack);
    }

    // Whoever goes on meanwhile is left alone.
    void Rest(PlayType placement)
    {
        int spins = GameController.Instance!.GetSpinCount();
        App.After(BreakDelay, () =>
        {
            bool isHere = IsWindowVisible();
            bool isAlone = UIMainController.Instance.WindowCountInQueue() == (isHere ? 2 : 1) && UIGameWindow.Instance is not { IsFilling: true };
            if (isAlone && isHere == placement is not PlayType.ILLevelQuit && GameController.Instance!.GetSpinCount() == spins)
                AdvertisementManager.Instance!.ShowInterlude(placement);
        });
    }

    void SetMood(BulbMood mood, bool spinning)
    {
        cabinet.Mood = mood;
        spinButton.Busy = spinning;
    }

    // Nobody's carrots run out behind it.
    void OpenPayTable()
    {
        slot.controls.ResetAutoSpinsMode();
        UIMainController.Open<UIPayTablePopup>();
    }

    void EndSpin()
    {
        SetMood(BulbMood.Calm, spinning: false);
        if (!slot.winController.HasAnyWinn()) cabinet.WinPanel.Comfort(heldBreath);
        heldBreath = false;
        counts.Follow();
    }

    void HoldBreath(int reel)
    {
        heldBreath = true;
        cabinet.HoldBreath(reel);
        cabinet.WinShow.Tempt(
            from line in slot.winController.linesController.Lines
            let soFar = line.rayCasters.Take(reel)
            where soFar.All(cell => cell.Shows(line.rayCasters[0].ID))
            from cell in soFar
            select cell);
        AudioManager.PlayUISound("reel_breath");
    }

    void Knock(int reel)
    {
        cabinet.BreatheOut();
        cabinet.WinShow.Clear();
        AudioManager.Instance!.StopUISound("reel_breath");
        cabinet.Knock(reel);
        reels[reel].Knock();
        if (reel != slot.DdaController.WildReel) return;
        cabinet.WinShow.ExpandWild(reel);
        AudioManager.PlayUISound("rewardshow");
    }
}
