using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.Statistics;
using Hopreel.Game.Slot.Wins;

namespace Hopreel.Game.Slot.Machine;

/// <summary>
/// Runs a spin. The result is decided before the reels turn, and everything that the spin wins is saved at that moment: free
/// spins in their counter, all else as pending rewards. The player receives each reward when it is shown. If they leave the
/// machine earlier, they receive all rewards at once. If the game is killed, they receive them when it starts again.
/// </summary>
public sealed partial class SlotController
{
    /// <summary>Seconds that the reels stand still before the result is shown.</summary>
    const float RestTime = .25f;

    /// <summary>Seconds that winning lines and the number of free spins are shown before the player receives anything else.</summary>
    const float LineShowTime = .8f;

    /// <summary>Seconds that a lost spin is shown.</summary>
    const float LooseShowTime = 1;

    /// <summary>Seconds between the stops of two reels after the player has tapped to speed up the spin.</summary>
    const float HurriedStopInterval = .1f;

    /// <summary>Seconds that carrots need to fly to their counter.</summary>
    const float FlyingTime = 2.2f;

    int[] randsCache = [];
    List<WonLine> wonLines = [];
    PendingReward? wonCoins,
        wonStars;
    int wonFreeSpins;
    bool isTurning,
        isFreeSpin;
    double canHurryFrom;
    WinStyle shownStyle = WinStyle.Small;

    /// <summary>Whether the reels turn until the player stops them.</summary>
    public bool WaitsForStop { get; private set; }

    /// <summary>Whether the player has tapped to speed up the running spin or the display of its win.</summary>
    public bool IsHurried { get; private set; }

    /// <summary>
    /// The number of free spins to show to the player in place of the price. 0 while the reels turn for the last one, null if the player has to pay. Free
    /// spins that the running spin has won are already in the total, but stay hidden until the reels stand still.
    /// </summary>
    public int? VisibleFreeSpins
    {
        get
        {
            int left = controls.FreeSpins - (isTurning ? wonFreeSpins : 0);
            return left > 0 || isTurning && isFreeSpin ? left : null;
        }
    }

    /// <summary>
    /// The lines that the player has bet on, if only the last reel still decides whether they bring a line reward (<see cref="LinePrize"/>).
    /// </summary>
    public IEnumerable<LineBehavior> UndecidedLines =>
        winController
            .linesController.Lines.Take(controls.SelectedLinesCount)
            .Where(line => settings.payTable.Exists(row => LinePrize.IsFor(row.LineEvent) && row.DependsOnLast(line.rayCasters)));

    /// <summary>Whether the reward that the player has received last is celebrated with a ribbon.</summary>
    public bool IsGreatWin => shownStyle.TitleKey != null;

    public void RunSlot(bool free = false) => Run(Spin(free, endless: false));

    /// <summary>Starts a spin whose reels turn until <see cref="ForceStopSlot"/> is called.</summary>
    public void RunSlotEndLess() => Run(Spin(free: false, endless: true));

    /// <summary>
    /// Speeds up the running spin. Reels that wait for the player begin to stop; other turning reels stop quickly one after
    /// another. The stops were decided before. If a win is being shown, the player receives the next reward without delay, or its
    /// mini-game opens. Does nothing in the first moments of a reward, see <see cref="WinStyle.IgnoreTapsSeconds"/>.
    /// </summary>
    public void ForceStopSlot() => IsHurried |= App.Clock.Now >= canHurryFrom;

    /// <summary>
    /// Starts the next automatic or free spin as soon as no new level is being celebrated and the machine
    /// <see cref="IsVisible"/>. Does nothing if <see cref="SlotControls.ShouldSpinAutomatically"/> is false by then.
    /// </summary>
    public void SpinWhenReady() => Run(WaitToSpin());

    public void WinShow(Action completeCallBack) => Run(ShowWin(completeCallBack));

    public void LooseShow(Action completeCallBack) => Run(ShowLoss(completeCallBack));

    /// <summary>Gives the player the coins of a pending reward, and shows them.</summary>
    public void GiveCoins(PendingReward? reward)
    {
        if (reward is not { AmountLeft: > 0 and var coins })
            return;
        reward.GiveAll();
        ShowCoins(coins);
    }

    /// <summary>Shows coins that the player has received, and adds them to the total of the spin.</summary>
    public void ShowCoins(int coins)
    {
        MPlayer.WinCoins += coins;
        BeginShowing(WinStyle.Of(coins, settings, winController.LineBet));
        if (IsRunning)
            GoldWinShowEvent.Raise(coins);
    }

    /// <summary>Shows carrots that the player has received, and adds them to the total of the spin.</summary>
    public void ShowCarrots(int carrots)
    {
        MPlayer.WinCarrots += carrots;
        BeginShowing(WinStyle.Small);
        if (IsRunning)
            CarrotWinShowEvent.Raise(carrots);
    }

    public void ResetWin()
    {
        WinShowCancelEvent.Raise();
        winController.linesController.HideAllLines();
        winController.ResetWin();
    }

    // Decides where the reels stop, what the spin wins, and where mini-games hide their prizes. AddPendingReward saves the game, even if there
    // are no coins. The file is written only after this frame, so it contains the whole result together with the payment for the spin.
    void DecideResult(bool free)
    {
        DdaController.IsLucky = GameController.Instance.TimedRainbow.IsRunning;
        randsCache = [.. DdaController.ManulUpdateRNGAction()];
        winController.SearchWinSymbols(randsCache, controls.SelectedLinesCount, controls.LineBet, DdaController.WildReel);
        int coins = winController.GetWinCoins();
        wonCoins = GameController.Instance.AddPendingReward(Goods.Coins, coins);
        if (winController.starWin is { FreeStars: > 0 and var stars })
            wonStars = GameController.Instance.AddPendingReward(Goods.Of(SoftCurrencyType.Stars), stars);
        wonLines = [];
        foreach (var line in winController.linesController.Lines)
            if (line.win is { } win && LinePrize.IsFor(win.WinEvent))
                wonLines.Add(new(new(settings, win.WinEvent, controls.LineBet)));
        wonFreeSpins = winController.Wins.Sum(win => win.FreeSpins);
        controls.AddFreeSpins(wonFreeSpins);

        MPlayer.Level.AddLevelProgress(winController.HasAnyWinn(), winController.TotalBet);
        statistic.Add(new(controls.TotalBet, coins, free));
        var statistics = MachineStatistics.Instance;
        foreach (var counter in statistics.SymbolCounters)
            counter.CountSpin(winController);
        if (coins > 0)
            statistics.OnSpinWinCoin(coins);
        if (!winController.HasAnyWinn())
            statistics.OnSpinFailedCount();
        foreach (var line in wonLines)
        {
            statistics.OnLineWin(line.Prize.Symbol);
            if (line.Prize.Goods == Goods.Carrots)
                statistics.OnAddCarrotsGift(line.Prize.Amount);
            else
                statistics.OnLineCoins(line.Prize.Amount);
        }
    }

    IEnumerator<Wait> Spin(bool free, bool endless)
    {
        DecideResult(free);
        ReelsSpin = isTurning = true;
        isFreeSpin = free;
        IsHurried = false;
        MPlayer.WinCoins = MPlayer.WinCarrots = 0;
        StartSpinEvent.Raise();
        var audio = AudioManager.Instance;
        if (!audio.IsSpinLoopSoundOn())
            audio.PlaySpinLoopSound();
        audio.FadeInSpinLoopSound(.3f);

        for (int i = 0; i < slotGroupsBeh.Length; i++)
            slotGroupsBeh[i].RecurRotation(i * settings.spinStartDelay);
        float turnSeconds = settings.mainRotateTime;
        if (endless)
        {
            WaitsForStop = true;
            yield return Wait.Until(() => IsHurried);
            // From here on, the spin ends like any other.
            (WaitsForStop, IsHurried, turnSeconds) = (false, false, 0);
        }
        for (int i = 0; i < slotGroupsBeh.Length; i++)
        {
            yield return WaitUnlessHurried(turnSeconds * App.Random.Range(1, 1 + settings.mainRotateTimeRandomize / 100), HurriedStopInterval);
            turnSeconds = settings.addRotateTime;
            var reel = slotGroupsBeh[i];
            if (i < slotGroupsBeh.Length - 1 || IsHurried || !UndecidedLines.Any())
            {
                reel.SetNextOrder(randsCache[i]);
                continue;
            }
            SuspenseEvent.Raise(i);
            reel.StopSlowlyAt(randsCache[i], settings.breathTime);
            yield return Wait.Until(() => IsHurried || !reel.IsTurning);
            if (reel.IsTurning)
                reel.TurnTo(randsCache[i]);
        }
        yield return Wait.Until(() => !slotGroupsBeh[^1].IsTurning);

        audio.FadeOutSpinLoopSound(.1f);
        yield return Wait.Seconds(RestTime);
        // Shows the result only when the player can see it. They may have opened a window or started an act meanwhile.
        yield return Wait.Until(() => IsVisible);
        EndSpin();
        ChangeState(winController.HasAnyWinn() ? winState : looseState);
    }

    void OnReelLanded(int reel)
    {
        AudioManager.PlayUISound(reel == slotGroupsBeh.Length - 1 ? "reel_stop_end" : "reel_stop");
        ReelStopEvent.Raise(reel);
    }

    void EndSpin()
    {
        isTurning = WaitsForStop = false;
        EndSpinEvent.Raise();
    }

    IEnumerator<Wait> ShowWin(Action completeCallBack)
    {
        BeginShowing(WinStyle.Of(winController, settings));
        AnyWinShowEvent.Raise();
        foreach (var line in winController.linesController.Lines)
            if (line.win != null)
                line.LineFlashing(true);
        if (wonLines.Count > 0 || wonFreeSpins > 0)
            yield return WaitUnlessHurried(LineShowTime);
        bool carrotsFly = wonLines.Exists(line => line.Prize is { Goods: var goods, IsMiniGame: false } && goods == Goods.Carrots),
            isLast;
        // Gives one reward after another, first those of the lines, then the coins, so that the player can read each of them. A tap ends the display of one.
        do
        {
            // The player may have opened a window or begun to leave since the reels stopped. A mini-game would open in front of that window or the map.
            yield return Wait.Until(() => IsVisible);
            if (wonLines.Count > 0)
            {
                var line = wonLines[0];
                wonLines.RemoveAt(0);
                SlotEvents.OnEventHandleLine1Win(line);
                yield return Wait.Until(() => !SlotEvents.MiniGameStarted);
            }
            else
                GiveCoins(wonCoins);
            isLast = wonLines.Count == 0 && wonCoins is not { AmountLeft: > 0 };
            if (isLast)
                GiveStars();
            yield return WaitUnlessHurried(isLast && carrotsFly ? FlyingTime : shownStyle.PauseSeconds);
            if (IsHurried)
                WinShowHurryEvent.Raise();
        } while (!isLast);
        ReelsSpin = false;
        statistic.PrintStatistic(MPlayer.Carrots);
        completeCallBack();
    }

    IEnumerator<Wait> ShowLoss(Action completeCallBack)
    {
        ReelsSpin = false;
        yield return Wait.Seconds(LooseShowTime);
        statistic.PrintStatistic(MPlayer.Carrots);
        completeCallBack();
    }

    IEnumerator<Wait> WaitToSpin()
    {
        // Waits while the machine is not visible, because the player would not see what the spin costs and wins.
        yield return Wait.Until(() => !IsCelebratingLevel && IsVisible);
        if (controls.ShouldSpinAutomatically)
            ChangeState(preSpinState);
    }

    // Called when the display of a win or reward begins. A tap on the display of the last one must not end this one, too.
    void BeginShowing(WinStyle style) => (shownStyle, IsHurried, canHurryFrom) = (style, false, App.Clock.Now + style.IgnoreTapsSeconds);

    // Waits for some seconds, or only for "hurriedSeconds" if the player has tapped to speed up.
    Wait WaitUnlessHurried(float seconds, float hurriedSeconds = 0)
    {
        double begin = App.Clock.Now;
        return Wait.Until(() => App.Clock.Now >= begin + (IsHurried ? hurriedSeconds : seconds));
    }

    void GiveStars()
    {
        if (wonStars != null)
            UIAnimationAssistant.main.Fly(wonStars);
        wonStars = null;
    }

    // Called when the player leaves the machine. The reels jump to their stops, and everything won flies to the counters on the map.
    void FinishAtOnce()
    {
        if (isTurning)
        {
            for (int i = 0; i < randsCache.Length; i++)
                slotGroupsBeh[i].JumpTo(randsCache[i]);
            AudioManager.Instance.StopSpinLoopSound();
            EndSpin();
        }
        foreach (var reward in wonLines.Select(line => line.Reward).Append(wonCoins).OfType<PendingReward>())
        {
            if (reward.Goods == Goods.Coins)
                MPlayer.WinCoins += reward.AmountLeft;
            else
                MPlayer.WinCarrots += reward.AmountLeft;
            UIAnimationAssistant.main.Fly(reward);
        }
        GiveStars();
        foreach (var reward in MPlayer.Level.Rewards)
            UIAnimationAssistant.main.Fly(reward);
        MPlayer.Level.Rewards.Clear();
        (wonLines, wonCoins) = ([], null);
        ReelsSpin = false;
    }
}
