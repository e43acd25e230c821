/*
 * Shows the state of the bank with a padlock, a bar and a text. The constructor only builds these
 * parts, so Show must be called before the row appears and again after the progress changes.
 */
namespace Hopreel.Game.Seasonal.Pass;

/// <summary>The row for the bank, which follows the last step. When the season ends, players with the golden ticket get the coins in the bank.</summary>
sealed class VintoPassBonusBankItem : KitRow
{
    const float RowHeight = 230,
        PictureSide = 170,
        WordsWidth = 560,
        LockSide = 80;

    readonly KitBar bar = new(WordsWidth, BarColour.Gold);
    readonly Caption words = new("", Styles.Body with { Size = 36 }) { Width = WordsWidth, Wrap = true };
    readonly KitIcon padlock = new("icons/lock", LockSide) { Anchor = Anchor.BottomRight };

    public VintoPassBonusBankItem()
        : base(VintoPassRewardPanel.RowWidth, RowHeight)
    {
        (Name, IsHighlighted) = ("Bank", true);
        Children = [new KitIcon("icons/coin-pile-4", PictureSide) { Children = [padlock] }, new Column(16) { Children = [words, bar] }];
    }

    public void Show(PassProgress progress)
    {
        var settings = VintoPassPresetSettings.Current;
        padlock.Active = !progress.HasGoldenTicket || !progress.IsBankOpen;
        bar.Active = progress.IsBankOpen;
        bar.SetData(settings.bankMost, progress.CoinsInBank);
        // Without the ticket, the first text applies whatever the bank holds. With it, the third
        // applies only while the bank is open and not full, so a closed bank and a full one share
        // the second.
        string textKey =
            !progress.HasGoldenTicket ? "Pass.bonusbank.1"
            : progress is { IsBankOpen: true, IsBankFull: false } ? "Pass.bonusbank.3"
            : "Pass.bonusbank.2";
        words.SetText(() => Language.Get(textKey, settings.bankGoal, Language.FormatNumber(settings.bankCoins)));
    }
}
