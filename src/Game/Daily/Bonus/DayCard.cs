using Hopreel.Common.Gifts;

namespace Hopreel.Game.Daily.Bonus;

/// <summary>A card for one day of the cycle, with its gift box.</summary>
sealed class DayCard : Image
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
        (Name, Width, Height) = ($"Day {day}", day == DailyBonusController.CircleSize ? LastWidth : CardWidth, CardHeight);
        Add(new PackIcon(DailyBonusController.Instance.PackOf(day), BoxSide) { Y = -14, Opacity = day < nextDay ? PastOpacity : 1 });
        Add(new Caption(() => Language.Get("DailyBonus.Day", day), Styles.Small with { Size = 32 }) { Anchor = Anchor.Top, Y = -32 });
        if (day < nextDay)
            Add(new KitIcon("icons/tick", TickSide) { Y = -10 });
    }
}
