using Hopreel.Game.Slot.MiniGames;
using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.Statistics;
using Hopreel.Game.Ui.Rewards;

namespace Hopreel.Game.Slot.Machine;

/// <summary>What three alike on a line bring: coins, carrots or a mini-game.</summary>
public sealed class SlotEvents(SlotController slot)
{
    /// <summary>Seconds that the machine waits until the carrots have landed.</summary>
    const float FlyingTime = 3.1f;

    int running;

    /// <summary>Whether a reward is still being played out. Each ends by itself, so that an early one cannot end a later one.</summary>
    public bool MiniGameStarted => running > 0;

    /// <param name="atOnce">The player is leaving: what would fly or be played is given now.</param>
    public void OnEventHandleLine1Win(Symbols symbol, bool atOnce = false)
    {
        SlotMachineAnalyiticsController.Instance?.OnLineWin(symbol);
        if (symbol is >= Symbols.Star and < Symbols.End) AudioManager.Instance?.PlayUISound($"win_{symbol.FileName()}");
        switch (symbol)
        {
            case Symbols.Star:
                slot.GiveCoins(slot.settings.starCoins);
                break;
            case Symbols.Energy:
                int carrots = slot.settings.energyCarrots;
                SlotMachineAnalyiticsController.Instance?.OnAddCarrotsGift(carrots);
                if (atOnce) slot.MPlayer.AddCarrots(carrots);
                else
                {
                    UIAnimationAssistant.main.TryShowFlyCarrotsRewardsWithData(carrots);
                    slot.ShowCarrots(carrots);
                    App.After(FlyingTime, Begin());
                }
                break;
            case Symbols.Raid or Symbols.Defense or Symbols.Attack:
                if (atOnce || !OpenMiniGame(symbol)) GiveUnplayed(symbol);
                break;
        }
    }

    // What a mini-game would give, picked blindly.
    void GiveUnplayed(Symbols symbol)
    {
        if (symbol == Symbols.Attack)
        {
            slot.GiveCoins(slot.settings.DrawAttack());
            return;
        }
        int carrots = slot.settings.DrawRaid();
        SlotMachineAnalyiticsController.Instance?.OnAddCarrotsGift(carrots);
        slot.MPlayer.AddCarrots(carrots);
    }

    bool OpenMiniGame(Symbols symbol)
    {
        if (UIMainController.Instance.LoadWindow(symbol == Symbols.Attack ? "SLAttackPopup" : "SLRaidPopup") is not SLMiniGamePopup window) return false;
        var over = Begin();
        window.SetData(() =>
        {
            GameController.Instance?.InvokeSlotMachineBodyChanged(true);
            if (symbol == Symbols.Attack) slot.ShowCoins(window.Won);
            else slot.ShowCarrots(window.Won);
            over();
        });
        window.OpenWindow();
        return true;
    }

    Action Begin()
    {
        running++;
        bool isOver = false;
        return () =>
        {
            if (!isOver) running--;
            isOver = true;
        };
    }
}
