using Hopreel.Game.Rewards.Gifts;
using Hopreel.Game.Ui.Hud;

namespace Hopreel.Game.Rewards.Daily;

/// <summary>A day of the cycle with its box. A tap tells what is in it.</summary>
sealed class DayCard : Button
{
    const float CardWidth = 172, LastWidth = 358, CardHeight = 190, BoxScale = .36f, TickSide = 70, PastOpacity = .55f, GiftSide = 120;

    readonly GiftPack pack;

    /// <param name="next">The day whose box is not open yet.</param>
    public DayCard(int day, int next) : base(day == next ? "kit/row-own" : "kit/row")
    {
        pack = DailyBonusController.PackOf(day);
        (Name, Width, Height) = ($"Day {day}", day == DailyBonusController.CircleSize ? LastWidth : CardWidth, CardHeight);
        var box = Add(new Skeleton("giftbox") { Anchor = Anchor.Bottom, Y = 24, Scale = BoxScale, Opacity = day < next ? PastOpacity : 1 });
        box.Player.Skin = pack.box;
        Add(new Label(Language.Get("DailyBonus.Day", day), Styles.Small with { Size = 32 }) { Anchor = Anchor.Top, Y = -32 });
        if (day < next) Add(new KitIcon("icons/tick", TickSide) { Anchor = Anchor.Bottom, Y = 66 });
        Clicked += () => UIGameWindow.Instance!.ShowBubble(this, new Row(20)
        {
            Children = [.. pack.gifts.Select(gift => new GoodsIcon(gift.Goods, gift.Count, GiftSide))],
        });
    }
}
