using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.Statistics;
using Hopreel.Game.Slot.Wins;

namespace Hopreel.Game.Slot.Machine;

/// <summary>
/// One spin: it is decided, the reels turn to it, its wins are found, and then given. What is owed is taken off before it
/// is given, so whoever gives it (the show, the next spin or the player's leaving), it is given once.
/// </summary>
public sealed partial class SlotController
{
    /// <summary>Seconds: the reels' rest before the result, the symbols before their reward, a win, a great one, and a spin that won nothing.</summary>
    const float RestTime = .2f, LineShowTime = .8f, WinShowTime = .9f, GreatWinShowTime = 2.8f, LooseShowTime = 1;

    int[] randsCache = [];
    bool isUndecided, isFreeSpin;
    List<Symbols> owedLines = [];
    int owedCoins;

    /// <summary>Three alike have won a mini-game, which opens in a moment.</summary>
    public bool OwesMiniGame => owedLines.Exists(symbol => symbol >= Symbols.Raid);

    public void RunSlot(bool free = false)
    {
        isFreeSpin = free;
        Run(Spin(endless: false));
    }

    /// <summary>Turns the reels until <see cref="StopSlot"/>.</summary>
    public void RunSlotEndLess()
    {
        isFreeSpin = false;
        Run(Spin(endless: true));
    }

    public void StopSlot()
    {
        for (int i = 0; i < randsCache.Length; i++) slotGroupsBeh[i].SetNextOrder(randsCache[i]);
    }

    public void WinShow(Action completeCallBack) => Run(ShowWin(completeCallBack));

    public void LooseShow(Action completeCallBack) => Run(ShowLoss(completeCallBack));

    /// <summary>Gives coins won at the machine, and shows it.</summary>
    public void GiveCoins(int coins)
    {
        GameController.Instance?.AddRewardCoins(coins);
        ShowCoins(coins);
    }

    /// <summary>Shows what the player has won and got.</summary>
    public void ShowCoins(int coins)
    {
        MPlayer.WinCoins += coins;
        if (IsRunning) GoldWinShowEvent.Raise(coins);
    }

    /// <inheritdoc cref="ShowCoins"/>
    public void ShowCarrots(int carrots)
    {
        if (IsRunning) CarrotWinShowEvent.Raise(carrots);
    }

    /// <summary>Ends the running spin or show at once and gives what is still owed.</summary>
    /// <param name="leaving">Nothing can fly or be played any more.</param>
    public void Settle(bool leaving = false)
    {
        StopRoutines();
        if (isUndecided)
        {
            for (int i = 0; i < randsCache.Length; i++) slotGroupsBeh[i].StandAt(randsCache[i]);
            AudioManager.Instance?.StopSpinLoopSound();
            Decide();
        }
        GiveLineRewards(leaving);
        GiveOwedCoins();
        ReelsSpin = false;
    }

    public void ResetWin()
    {
        WinShowCancelEvent.Raise();
        winController.linesController.HideAllLines();
        winController.ResetWin();
    }

    IEnumerator<Wait> Spin(bool endless)
    {
        ReelsSpin = isUndecided = true;
        randsCache = [.. DdaController.ManulUpdateRNGAction()];
        MPlayer.WinCoins = 0;
        StartSpinEvent.Raise();
        var audio = AudioManager.Instance;
        if (audio?.IsSpinLoopSoundOn() == false) audio.PlaySpinLoopSound();
        audio?.FadeInSpinLoopSound(.3f);

        int turning = slotGroupsBeh.Length, last = turning - 1;
        bool holdsBreath = !endless && MayCompleteLine();
        for (int i = 0; i <= last; i++)
        {
            int reel = i;
            slotGroupsBeh[i].NextRotateCylinderEase(endless ? -1 : randsCache[i], holdsBreath && i == last ? settings.breathTime : 0, () =>
            {
                turning--;
                ReelStopEvent.Raise(reel);
                if (turning == 1 && holdsBreath) HoldBreathEvent.Raise(last);
            });
        }
        yield return Wait.Until(() => turning == 0);

        audio?.FadeOutSpinLoopSound(.1f);
        yield return Wait.Seconds(RestTime);
        Decide();
        ChangeState(winController.HasAnyWinn() ? winState : looseState);
    }

    // The reels so far show the same symbol in the middle, and three of it bring more than coins.
    bool MayCompleteLine()
    {
        var first = slotGroupsBeh[0].Strip.At(randsCache[0], row: 1);
        return first >= Symbols.Star && Enumerable.Range(1, randsCache.Length - 2).All(i => slotGroupsBeh[i].Strip.At(randsCache[i], row: 1) == first);
    }

    // Finds what the spin has won. From here on it is owed.
    void Decide()
    {
        isUndecided = false;
        winController.SearchWinSymbols(randsCache);
        foreach (var line in winController.linesController.Lines)
            if (line.win is { WinEvent: < Symbols.End and var reward }) owedLines.Add(reward);
        owedCoins += winController.GetWinCoins();
        controls.AddFreeSpins(winController.Wins.Sum(win => win.FreeSpins));
        statistic.Add(new(controls.TotalBet, owedCoins, isFreeSpin));
        EndSpinEvent.Raise();
    }

    IEnumerator<Wait> ShowWin(Action completeCallBack)
    {
        AnyWinShowEvent.Raise();
        foreach (var line in winController.linesController.Lines)
            if (line.win != null) line.LineFlashing(true);
        // A reward of the spin before may still be played out.
        yield return Wait.Until(() => !SlotEvents.MiniGameStarted);
        if (owedLines.Exists(symbol => symbol >= Symbols.Star)) yield return Wait.Seconds(LineShowTime);
        GiveLineRewards(leaving: false);
        yield return Wait.Until(() => !SlotEvents.MiniGameStarted);
        GiveOwedCoins();
        yield return Wait.Seconds(MPlayer.WinCoins < settings.greatWin ? WinShowTime : GreatWinShowTime);
        ReelsSpin = false;
        statistic.PrintStatistic(MPlayer.Carrots);
        StorageController.Instance?.SaveAll();
        completeCallBack();
    }

    IEnumerator<Wait> ShowLoss(Action completeCallBack)
    {
        ReelsSpin = false;
        yield return Wait.Seconds(LooseShowTime);
        statistic.PrintStatistic(MPlayer.Carrots);
        completeCallBack();
    }

    void GiveLineRewards(bool leaving)
    {
        var rewards = owedLines;
        owedLines = [];
        foreach (var symbol in rewards) SlotEvents.OnEventHandleLine1Win(symbol, leaving);
    }

    void GiveOwedCoins()
    {
        int coins = owedCoins;
        owedCoins = 0;
        if (coins == 0) return;
        GiveCoins(coins);
        SlotMachineAnalyiticsController.Instance?.OnSpinWinCoin(coins);
    }
}
