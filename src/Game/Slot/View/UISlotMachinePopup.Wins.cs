using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.Statistics;
using Hopreel.Game.Slot.Wins;
using Hopreel.Game.Social.Sharing;

namespace Hopreel.Game.Slot.View;

/// <summary>
/// Shows wins: first the winning symbols, then the coins once the player has received them.
/// After that the machine looks as usual again. The next spin may end the display at any moment.
/// </summary>
public sealed partial class UISlotMachinePopup
{
    /// <summary>How dark everything around the machine is during a celebration, from 0 to 1.</summary>
    const float CelebrationDarkness = .45f;

    /// <summary>How dark everything around the machine is in the moment of suspense before a celebration, from 0 to 1.</summary>
    const float SuspenseDarkness = .8f;

    /// <summary>From this many wins in a row on, the player can share the streak.</summary>
    const int LongStreak = 10;

    /// <summary>A long streak can be shared each time that its length is a multiple of this.</summary>
    const int StreakStep = 5;

    Tween? celebrationDelay,
        calmDownDelay;
    Celebration? celebration;

    /// <summary>The most coins that the player has received at once since this window was built.</summary>
    int bestWin;

    void ShowWin()
    {
        var won = slot.winController;
        var style = WinStyle.Of(won, slot.settings);
        foreach (var line in cabinet.Lines.GetAllInChildren<SlotLineRenderer>(includeInactive: true))
            line.WinLook = style.LineLook;
        foreach (var line in won.linesController.Lines)
            if (line.win is { } win && LinePrize.IsFor(win.WinEvent))
                AudioManager.PlayUISound($"win_{win.WinEvent.FileName()}");
        cabinet.Mood = BulbMood.Cheering;
        cabinet.ReelsDimmed = style.DimsReels;
        cabinet.WinShow.ShowCells(won.WinningCells, style);
        if (won.Wins.Sum(win => win.FreeSpins) is > 0 and var freeSpins)
            cabinet.WinPanel.ShowFreeSpins(freeSpins);
        CalmDownAfter(style.ShowSeconds);
    }

    void Celebrate(int coins)
    {
        var style = WinStyle.Of(coins, slot.settings, slot.winController.LineBet);
        // The greatest celebration is only for a new best win, so that it stays special.
        if (style == WinStyle.Greatest && coins <= bestWin)
            style = WinStyle.Great;
        bestWin = Math.Max(bestWin, coins);
        if (style.SuspenseSeconds == 0)
        {
            StartCelebration(coins, style);
            return;
        }
        cabinet.Mood = BulbMood.Off;
        cabinet.BackgroundDarkness = SuspenseDarkness;
        cabinet.MakeSymbolsJump(slot.winController.WinningCells);
        UIAnimationAssistant.CounterOf(SoftCurrencyType.Coins)?.DelayCounting(style.SuspenseSeconds);
        celebrationDelay = new Sequence(this).Wait(style.SuspenseSeconds).Call(() => StartCelebration(coins, style));
    }

    void StartCelebration(int coins, WinStyle style)
    {
        AudioManager.PlayUISound(style.Sound ?? SmallSound());
        cabinet.Mood = BulbMood.Cheering;
        cabinet.ReelsDimmed = style.DimsReels;
        cabinet.WinPanel.CountTo(slot.MPlayer.WinCoins, style.CountingSeconds, ticks: style.DimsReels);
        UIAnimationAssistant.main.ShowWonCoins(
            from cell in slot.winController.WinningCells
            where cell.ID is <= Symbols.Star or Symbols.Attack
            select reels[cell.Reel].SymbolAt(cell.Row).WorldPosition,
            style.CoinsPerCell
        );
        audience.Cheer(greatly: style.DimsReels);
        if (style.TitleKey == null)
        {
            CalmDownAfter(style.ShowSeconds);
            // The coins of a mini-game belong to none of these wins, which are paid after it.
            if (!slot.SlotEvents.MiniGameStarted)
                foreach (var win in slot.winController.Wins)
                    if (win.Pay > 0)
                        cabinet.WinShow.ShowPay(win);
            int inRow = MachineStatistics.Instance.slotMachine.sschainWin;
            if (inRow >= LongStreak && inRow % StreakStep == 0 && !share.Active)
                share.Offer(SysShareType.ChainWin, inRow);
            return;
        }
        cabinet.IsGameNameShown = false;
        cabinet.BackgroundDarkness = CelebrationDarkness;
        celebration = body.Add(new Celebration(coins, style));
        audience.CallGuest();
        body.Shake(14, .5f);
        AudioManager.Vibrate();
        CalmDownAfter(Celebration.DurationSeconds);
        share.Offer(SysShareType.NewHighCoins, coins, Celebration.DurationSeconds);
    }

    void CelebrateLevel(float seconds)
    {
        // Does not replace an offer to share a win, because a win is better to share than a new level.
        if (!share.Active)
            share.Offer(SysShareType.Milestone, slot.MPlayer.Level.Level, seconds);
        cabinet.Mood = BulbMood.Cheering;
        cabinet.ReelsDimmed = true;
        cabinet.BackgroundDarkness = CelebrationDarkness;
        audience.Cheer(greatly: true);
        audience.CallGuest();
        CalmDownAfter(seconds);
    }

    void CelebrateCarrots(int carrots)
    {
        cabinet.WinPanel.ShowCarrots(slot.MPlayer.WinCarrots);
        audience.Cheer(greatly: true);
        // The player can share the win if they have found the highest amount that a hat can hide. The carrots may include those of a second hat.
        int most = slot.settings.raidCarrots.Max() * slot.winController.LineBet;
        if (carrots >= most)
            share.Offer(SysShareType.LuckyRaid, most);
    }

    string SmallSound() =>
        slot.winController.WinningCells.Count() == 1 ? "win_small"
        : slot.winController.bagWin != null ? "win_bag"
        : "win_gold";

    void CalmDownAfter(float seconds)
    {
        calmDownDelay?.Kill();
        calmDownDelay = new Sequence(this).Wait(seconds).Call(CalmDown);
    }

    void CalmDown()
    {
        cabinet.Mood = BulbMood.Calm;
        cabinet.ReelsDimmed = false;
        cabinet.IsGameNameShown = true;
        cabinet.BackgroundDarkness = 0;
    }

    // Ends the display of a win early. Only the amount stays on the panel.
    void CutShow()
    {
        celebrationDelay?.Kill();
        calmDownDelay?.Kill();
        CalmDown();
        celebration?.FadeAway();
        ShowTotalWin();
    }

    // Shows on the panel what the last spin has won, even if the player received it while away from the machine.
    void ShowTotalWin()
    {
        if (slot.MPlayer.WinCoins > 0)
            cabinet.WinPanel.CountTo(slot.MPlayer.WinCoins, seconds: 0, ticks: false);
        else if (slot.MPlayer.WinCarrots > 0)
            cabinet.WinPanel.ShowCarrots(slot.MPlayer.WinCarrots);
        else
            cabinet.WinPanel.WishLuck();
    }

    void EndShow()
    {
        CutShow();
        spinButton.IsSpinning = false;
        cabinet.EndSuspense();
        cabinet.WinShow.Clear();
        cabinet.WinPanel.WishLuck();
    }
}
