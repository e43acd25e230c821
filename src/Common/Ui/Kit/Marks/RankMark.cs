namespace Hopreel.Common.Ui.Kit.Marks;

/// <summary>A place in a ranking: a medal for the first three, a number for the others.</summary>
public sealed class RankMark : KitIcon
{
    const int Medals = 3;

    readonly Label number = new("", Styles.Body with { Weight = FontWeight.Black }) { Anchor = Anchor.Fill };

    public RankMark(float side)
        : base("icons/medal-1", side) => Add(number);

    /// <summary>The last place that is shown as a number. For later places, a text such as "500+" is shown.</summary>
    public int LastNumberedPlace { get; init; } = int.MaxValue;

    /// <param name="place">The place in the ranking, counted from 0. −1 for none.</param>
    public void Show(int place)
    {
        bool hasMedal = place is >= 0 and < Medals;
        Picture = hasMedal ? App.Art.Get($"icons/medal-{place + 1}") : null;
        number.Text =
            hasMedal ? ""
            : place < 0 ? "-"
            : place < LastNumberedPlace ? $"{place + 1}"
            : $"{LastNumberedPlace}+";
    }
}
