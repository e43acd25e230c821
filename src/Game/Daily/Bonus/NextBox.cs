using Hopreel.Common.Gifts;

namespace Hopreel.Game.Daily.Bonus;

/// <summary>For players who have run out of carrots: a row with today's box, if it has not been opened yet, or with the contents of tomorrow's.</summary>
sealed class NextBox : KitRow
{
    const float RowHeight = 200, BoxSide = 130, GiftSide = 92, GiftGap = 26, WordsWidth = 480, WordsBesideButton = 280;

    /// <param name="leave">Closes the window that shows the row.</param>
    public NextBox(Action leave) : base(PopupPanel.ContentWidth, RowHeight)
    {
        var bonus = DailyBonusController.Instance!;
        var pack = bonus.PackOf(bonus.Day);
        Add(new PackIcon(pack, BoxSide));
        if (bonus.Waits) Add(Words("DailyBonus.StillWaits", WordsBesideButton), new Space(), new KitSmallButton(ButtonColour.Green, "DailyBonus.Fetch", 200) { WhenClicked = Fetch });
        else
            Add(new Column(6)
            {
                Align = Anchor.Left,
                Children = [Words("DailyBonus.ComesTomorrow", WordsWidth), new Row(GiftGap) { Children = [.. pack.gifts.Select(gift => new GoodsIcon(gift.Goods, gift.Count, GiftSide))] }],
            });

        void Fetch()
        {
            leave();
            UIMainController.Open<UIDailyBonusPopup>();
        }
    }

    static Caption Words(string textKey, float width) => new(textKey) { Width = width, Wrap = true, Align = Anchor.Left };
}
