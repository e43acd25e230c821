using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.Statistics;
using Hopreel.Game.Slot.Wins;

namespace Hopreel.Game.Slot.Machine;

/// <summary>
/// One spin. It is decided before the reels turn: from then on the player is owed all that it brings, and the save says so.
/// It is shown, and given as it is shown. What nobody stays to see is given at once, and what a kill cuts short at the next start.
/// </summary>
public sealed partial class SlotController
{
    /// <summary>Seconds: the reels' rest before the result, the symbols before their reward, and a spin that won nothing.</summary>
    const float RestTime = .25f, LineShowTime = .8f, LooseShowTime = 1;

    /// <summary>Seconds from one reel's halt to the next when the player is in a hurry.</summary>
    const float HurriedGap = .1f;

    /// <summary>Seconds in which carrots fly home.</summary>
    const float FlyingTime = 2.2f;

    int[] randsCache = [];
    List<WonLine> wonLines = [];
    PendingReward? wonCoins, wonStars;
    int wonFreeSpins;
    bool isTurning;
    double hurriesFrom;

    /// <summary>The reels turn until the player stops them.</summary>
    public bool WaitsForStop { get; private set; }

    /// <summary>Whether the player does not want to wait for what is under way.</summary>
    public bool IsHurried { get; private set; }

    /// <summary>The free spins that the player knows of. Those that the running spin wins are his already, and no secret once the reels stand.</summary>
    public int KnownFreeSpins => controls.FreeSpins - (isTurning ? wonFreeSpins : 0);

    /// <summary>Whether the last spin's coins are celebrated with a ribbon.</summary>
    public bool HasWonGreatly => WinStyle.Of(MPlayer.WinCoins, settings, winController.LineBet).Title != null;

    public void RunSlot(bool free = false) => Run(Spin(free, endless: false));

    /// <summary>Turns the reels until <see cref="ForceStopSlot"/>.</summary>
    public void RunSlotEndLess() => Run(Spin(free: false, endless: true));

    /// <summary>
    /// The player does not want to wait. The reels halt one after another where it was decided, or the win's show goes to its
    /// end, and all is given.
    /// </summary>
    public void ForceStopSlot() => IsHurried |= App.Clock.Now >= hurriesFrom;

    /// <summary>Without the player's doing, unless he wants no more of them meanwhile.</summary>
    public void SpinByItself() => Run(WaitToSpin());

    public void WinShow(Action completeCallBack) => Run(ShowWin(completeCallBack));

    public void LooseShow(Action completeCallBack) => Run(ShowLoss(completeCallBack));

    /// <summary>Gives coins won at the machine, and shows it.</summary>
    public void GiveCoins(PendingReward? reward)
    {
        if (reward is not { Left: > 0 and var coins }) return;
        reward.LandAll();
        ShowCoins(coins);
    }

    /// <summary>Shows what the player has won and got.</summary>
    public void ShowCoins(int coins)
    {
        MPlayer.WinCoins += coins;
        hurriesFrom = App.Clock.Now + WinStyle.Of(coins, settings, winController.LineBet).Grace;
        if (IsRunning) GoldWinShowEvent.Raise(coins);
    }

    /// <inheritdoc cref="ShowCoins"/>
    public void ShowCarrots(int carrots)
    {
        MPlayer.WinCarrots += carrots;
        if (IsRunning) CarrotWinShowEvent.Raise(carrots);
    }

    public void ResetWin()
    {
        WinShowCancelEvent.Raise();
        winController.linesController.HideAllLines();
        winController.ResetWin();
    }

    // Where the reels will stop, what that wins, and where the mini-games hide it. It is saved together with the stake.
    void Decide(bool free)
    {
        DdaController.IsLucky = GameController.Instance!.TimedRainbow.IsRunning;
        randsCache = [.. DdaController.ManulUpdateRNGAction()];
        winController.SearchWinSymbols(randsCache, controls.SelectedLinesCount, controls.LineBet, DdaController.WildReel);
        int coins = winController.GetWinCoins();
        wonCoins = GameController.Instance!.Owe(Goods.Coins, coins);
        if (winController.starWin is { FreeStars: > 0 and var stars }) wonStars = GameController.Instance.Owe(Goods.Of(SoftCurrencyType.Stars), stars);
        wonLines = [];
        foreach (var line in winController.linesController.Lines)
            if (line.win is { WinEvent: >= Symbols.Star and < Symbols.End and var symbol }) wonLines.Add(new(new(settings, symbol, controls.LineBet)));
        wonFreeSpins = winController.Wins.Sum(win => win.FreeSpins);
        controls.AddFreeSpins(wonFreeSpins);

        MPlayer.Level.AddLevelProgress(winController.HasAnyWinn(), winController.Stake);
        statistic.Add(new(controls.TotalBet, coins, free));
        var counts = MachineStatistics.Instance!;
        foreach (var count in counts.Counts) count.Count(winController);
        if (coins > 0) counts.OnSpinWinCoin(coins);
        if (!winController.HasAnyWinn()) counts.OnSpinFailedCount();
        foreach (var line in wonLines)
        {
            counts.OnLineWin(line.Prize.Symbol);
            if (line.Prize.Goods == Goods.Carrots) counts.OnAddCarrotsGift(line.Prize.Amount);
            else counts.OnLineCoins(line.Prize.Amount);
        }
    }

    IEnumerator<Wait> Spin(bool free, bool endless)
    {
        Decide(free);
        ReelsSpin = isTurning = true;
        IsHurried = false;
        MPlayer.WinCoins = MPlayer.WinCarrots = 0;
        StartSpinEvent.Raise();
        var audio = AudioManager.Instance!;
        if (!audio.IsSpinLoopSoundOn()) audio.PlaySpinLoopSound();
        audio.FadeInSpinLoopSound(.3f);

        for (int i = 0; i < slotGroupsBeh.Length; i++) slotGroupsBeh[i].RecurRotation(i * settings.spinStartDelay);
        float running = settings.mainRotateTime;
        if (endless)
        {
            WaitsForStop = true;
            yield return Wait.Until(() => IsHurried);
            // From here on it ends like any other.
            (WaitsForStop, IsHurried, running) = (false, false, 0);
        }
        for (int i = 0; i < slotGroupsBeh.Length; i++)
        {
            yield return Unhurried(running * App.Random.Range(1, 1 + settings.mainRotateTimeRandomize / 100), HurriedGap);
            running = settings.addRotateTime;
            var reel = slotGroupsBeh[i];
            if (i < slotGroupsBeh.Length - 1 || IsHurried || !MayCompleteLine())
            {
                reel.SetNextOrder(randsCache[i]);
                continue;
            }
            HoldBreathEvent.Raise(i);
            reel.CreepTo(randsCache[i], settings.breathTime);
            yield return Wait.Until(() => IsHurried || !reel.IsTurning);
            if (reel.IsTurning) reel.RunTo(randsCache[i]);
        }
        yield return Wait.Until(() => !slotGroupsBeh[^1].IsTurning);

        audio.FadeOutSpinLoopSound(.1f);
        yield return Wait.Seconds(RestTime);
        EndSpin();
        ChangeState(winController.HasAnyWinn() ? winState : looseState);
    }

    // A line shows the same symbol on all reels so far, and a whole line of it brings more than coins.
    bool MayCompleteLine() => winController.linesController.Lines.Take(controls.SelectedLinesCount).Any(line =>
        line.rayCasters[0].ID >= Symbols.Star && line.rayCasters.SkipLast(1).All(cell => cell.Shows(line.rayCasters[0].ID)));

    void Land(int reel)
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
        (IsHurried, hurriesFrom) = (false, App.Clock.Now + WinStyle.Of(winController, settings).Grace);
        AnyWinShowEvent.Raise();
        foreach (var line in winController.linesController.Lines)
            if (line.win != null) line.LineFlashing(true);
        if (wonLines.Count > 0) yield return Unhurried(LineShowTime);
        bool carrotsFly = wonLines.Exists(line => line.Prize is { Goods: var goods, IsMiniGame: false } && goods == Goods.Carrots);
        // One after another: each mini-game has the stage for itself, and so has what it brings.
        while (wonLines.Count > 0)
        {
            var line = wonLines[0];
            wonLines.RemoveAt(0);
            SlotEvents.OnEventHandleLine1Win(line);
            if (!SlotEvents.MiniGameStarted) continue;
            yield return Wait.Until(() => !SlotEvents.MiniGameStarted);
            if (wonLines.Count > 0) yield return Unhurried(WinStyle.Of(MPlayer.WinCoins, settings, winController.LineBet).Pause);
        }
        GiveCoins(wonCoins);
        GiveStars();
        yield return Unhurried(carrotsFly ? FlyingTime : WinStyle.Of(MPlayer.WinCoins, settings, winController.LineBet).Pause);
        if (IsHurried) WinShowHurryEvent.Raise();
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
        // Nobody sees what it wins and costs behind another window, such as a question.
        yield return Wait.Until(() => !IsCelebrated && !(Object is UIBaseWindow window && UIMainController.Instance.IsBehind(window)));
        if (controls.SpinsByItself) ChangeState(preSpinState);
    }

    // A wait that the player may cut short.
    Wait Unhurried(float seconds, float hurried = 0)
    {
        double begin = App.Clock.Now;
        return Wait.Until(() => App.Clock.Now >= begin + (IsHurried ? hurried : seconds));
    }

    void GiveStars()
    {
        if (wonStars != null) UIAnimationAssistant.main.Fly(wonStars);
        wonStars = null;
    }

    // The player goes away from the machine: the reels stand at once, and what he has won flies after him.
    void Abandon()
    {
        if (isTurning)
        {
            for (int i = 0; i < randsCache.Length; i++) slotGroupsBeh[i].StandAt(randsCache[i]);
            AudioManager.Instance!.StopSpinLoopSound();
            EndSpin();
        }
        foreach (var reward in wonLines.Select(line => line.Reward).Append(wonCoins).OfType<PendingReward>())
        {
            if (reward.Goods == Goods.Coins) MPlayer.WinCoins += reward.Left;
            else MPlayer.WinCarrots += reward.Left;
            UIAnimationAssistant.main.Fly(reward);
        }
        GiveStars();
        foreach (var reward in MPlayer.Level.Rewards) UIAnimationAssistant.main.Fly(reward);
        MPlayer.Level.Rewards.Clear();
        wonLines = [];
        ReelsSpin = false;
    }
}
