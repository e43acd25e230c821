using Hopreel.Game.Slot.MiniGames;
using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.Statistics;

namespace Hopreel.Game.Slot.Machine;

/// <summary>Gives the reward of a line: coins, carrots that fly to their counter, or a mini-game.</summary>
public sealed class SlotEvents(SlotController slot)
{
    /// <summary>Seconds within which all carrots start to fly.</summary>
    const float LeavingTime = 1;

    /// <summary>Whether a mini-game is open.</summary>
    public bool MiniGameStarted { get; private set; }

    public void OnEventHandleLine1Win(WonLine line)
    {
        if (line.Prize.IsMiniGame && OpenMiniGame(line)) return;
        if (line.Prize.Goods == Goods.Coins)
        {
            slot.GiveCoins(line.Reward);
            return;
        }
        UIAnimationAssistant.main.Fly(line.Reward, within: LeavingTime);
        slot.ShowCarrots(line.Prize.Amount);
    }

    bool OpenMiniGame(WonLine line)
    {
        if (UIMainController.Instance.LoadWindow(line.Prize.Symbol == Symbols.Attack ? "SLAttackPopup" : "SLRaidPopup") is not SLMiniGamePopup window) return false;
        MiniGameStarted = true;
        window.SetData(line, () =>
        {
            GameController.Instance!.InvokeSlotMachineBodyChanged(true);
            if (line.Prize.Goods == Goods.Coins) slot.ShowCoins(window.Won);
            else
            {
                slot.ShowCarrots(window.Won);
                // What a random pick brings was counted when the spin was decided. Only the difference is missing.
                MachineStatistics.Instance!.OnAddCarrotsGift(window.Won - line.Prize.Amount);
            }
            MiniGameStarted = false;
        });
        window.OpenWindow();
        return true;
    }
}
