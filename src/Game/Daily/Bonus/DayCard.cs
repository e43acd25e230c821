using Hopreel.Common.Gifts;

namespace Hopreel.Game.Daily.Bonus;

/// <summary>A card for one day of the cycle, with its gift box. A tap opens the box if it is ready, and otherwise shows its contents.</summary>
sealed class DayCard : Button
{
    const float CardWidth = 172,
        LastWidth = 358,
        CardHeight = 190,
        BoxSide = 118,
        TickSide = 70,
        PastOpacity = .55f;

    /// <param name="nextDay">The first day whose box has not been opened yet.</param>
    public DayCard(int day, int nextDay)
        : base(day == nextDay ? "kit/row-own" : "kit/row")
    {
        var bonus = DailyBonusController.Instance;
        bool isReady = day == nextDay && bonus.IsBoxReady;
        (Name, Width, Height) = ($"Day {day}", day == DailyBonusController.CircleSize ? LastWidth : CardWidth, CardHeight);
        Touchable = isReady;
        Add(
            new PackIcon(bonus.PackOf(day), BoxSide)
            {
                Y = -14,
                Opacity = day < nextDay ? PastOpacity : 1,
                Touchable = !isReady,
            }
        );
        Add(new Caption(() => Language.Get("DailyBonus.Day", day), Styles.Small with { Size = 32 }) { Anchor = Anchor.Top, Y = -32 });
        if (day < nextDay)
            Add(new KitIcon("icons/tick", TickSide) { Y = -10 });
    }
}
