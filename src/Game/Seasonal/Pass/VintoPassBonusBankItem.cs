namespace Hopreel.Game.Seasonal.Pass;

/// <summary>The bank after the last step. When the season ends, players with the golden ticket get the coins in it.</summary>
sealed class VintoPassBonusBankItem : KitRow
{
    const float RowHeight = 230, PictureSide = 170, WordsWidth = 560, LockSide = 80;

    readonly KitBar bar = new(WordsWidth, BarColour.Gold);
    readonly Caption words = new("", Styles.Body with { Size = 36 }) { Width = WordsWidth, Wrap = true };
    readonly KitIcon padlock = new("icons/lock", LockSide) { Anchor = Anchor.BottomRight };

    public VintoPassBonusBankItem() : base(VintoPassRewardPanel.RowWidth, RowHeight)
    {
        (Name, IsOwn) = ("Bank", true);
        Children = [new KitIcon("icons/coin-pile-4", PictureSide) { Children = [padlock] }, new Column(16) { Children = [words, bar] }];
    }

    public void Show(PassPlace place)
    {
        var settings = VintoPassPresetSettings.Current;
        bool isOpen = place.Step == settings.steps.Count;
        padlock.Active = !place.IsGolden || !isOpen;
        bar.SetData(settings.bankMost, place.Bank);
        words.Say(() => Language.Get($"Pass.bonusbank.{(!place.IsGolden ? 1 : isOpen ? 3 : 2)}", settings.bankGoal, Language.Number(settings.bankCoins)));
    }
}
