using Hopreel.Common.Gifts;

namespace Hopreel.Game.Daily.Bonus;

/// <summary>For players who have run out of carrots: a row with today's box, if it has not been opened yet, or with the contents of tomorrow's.</summary>
/// <param name="closeWindow">Closes the window that shows the row.</param>
sealed class NextBoxRow(Action closeWindow) : KitRow(PopupPanel.ContentWidth, RowHeight)
{
    const float RowHeight = 200,
        BoxSide = 130,
        GiftSide = 92,
        GiftGap = 26,
        WordsWidth = 480,
        WordsBesideButton = 280;

    (int Day, bool IsReady) shown;

    // Shows another box when a new day begins while the window is open.
    protected override void OnUpdate()
    {
        var bonus = DailyBonusController.Instance;
        if (shown == (bonus.Day, bonus.IsBoxReady))
            return;
        shown = (bonus.Day, bonus.IsBoxReady);
        DestroyChildren();
        var pack = bonus.PackOf(bonus.Day);
        Add(new PackIcon(pack, BoxSide));
        if (bonus.IsBoxReady)
            Add(
                Words("DailyBonus.StillWaits", WordsBesideButton),
                new Spacer(),
                new KitSmallButton(ButtonColour.Green, "DailyBonus.Fetch", 200) { WhenClicked = Fetch }
            );
        else
            Add(
                new Column(6)
                {
                    Align = Anchor.Left,
                    Children =
                    [
                        Words("DailyBonus.ComesTomorrow", WordsWidth),
                        new Row(GiftGap) { Children = [.. pack.gifts.Select(gift => new GoodsIcon(gift.Goods, gift.Count, GiftSide))] },
                    ],
                }
            );

        void Fetch()
        {
            closeWindow();
            UIMainController.Open<UIDailyBonusPopup>();
        }
    }

    static Caption Words(string textKey, float width) =>
        new(textKey)
        {
            Width = width,
            Wrap = true,
            Align = Anchor.Left,
        };
}
