using Hopreel.Common.Ui.Map.Notices;

namespace Hopreel.Game.Slot.Statistics;

/// <summary>A page of the notice board on the map: how many coins the player has won at the slot machine.</summary>
sealed class WinningsNotice() : Notice("icons/coin-pile-2"), ILocalize
{
    int shownCoins = -1;

    public void OnLanguageSwitch() => shownCoins = -1;

    protected override void OnUpdate()
    {
        int won = MachineStatistics.Instance.CoinsWon;
        if (won == shownCoins)
            return;
        shownCoins = won;
        Words.Rich = Language.GetRich(won > 0 ? Language.PluralKey("Notice.Won", won) : "Notice.FirstWin", Language.FormatNumber(won));
    }
}
