using Hopreel.Game.Slot.MiniGames;
using Hopreel.Game.Slot.Rules;

namespace Hopreel.Game.Slot.Machine;

/// <summary>Gives the reward of a line: coins, carrots that fly to their counter, or a mini-game.</summary>
public sealed class SlotEvents(SlotController slot)
{
    /// <summary>Whether a mini-game is open.</summary>
    public bool MiniGameStarted { get; private set; }

    /// <summary>Gives the reward of a line. This may be any line, not only the first.</summary>
    public void OnEventHandleLine1Win(WonLine line)
    {
        if (line.Prize.IsMiniGame && OpenMiniGame(line))
            return;
        if (line.Prize.Goods == Goods.Coins)
        {
            slot.GiveCoins(line.Reward);
            return;
        }
        UIAnimationAssistant.main.Fly(line.Reward);
        slot.ShowCarrots(line.Prize.Amount);
    }

    bool OpenMiniGame(WonLine line)
    {
        if (UIMainController.Instance.LoadWindow(line.Prize.Symbol == Symbols.Attack ? "SLAttackPopup" : "SLRaidPopup") is not SLMiniGamePopup window)
            return false;
        MiniGameStarted = true;
        window.SetData(line, () =>
        {
            if (line.Prize.Goods == Goods.Coins)
                slot.ShowCoins(window.WonAmount);
            else
                slot.ShowCarrots(window.WonAmount);
            MiniGameStarted = false;
        });
        window.OpenWindow();
        return true;
    }
}
