/*
 * Builds the whole card in the constructor: overlapping symbols near the top, an optional
 * mini-game picture, and a row of prizes at the bottom. The symbols stay in a field so that a tap
 * can reach them.
 */
using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.Wins;

namespace Hopreel.Game.Slot.View;

/// <summary>A win in the pay table: its symbols and everything that they pay. A tap plays the symbols' animation.</summary>
sealed class PayCard : Button
{
    const float LowHeight = 176,
        GameHeight = 300,
        SymbolSide = 96,
        Overlap = .86f,
        Margin = 24,
        GameSide = 116,
        SymbolsDrop = 62,
        PrizeRise = 40;

    /// <summary>Width of a symbol's rig at scale 1.</summary>
    const float RigSide = 200;

    readonly WinSymbolBehavior[] symbols;

    /// <param name="payouts">What the symbols pay. All have the same symbol and count.</param>
    public PayCard(Payout[] payouts, float width)
        : base("kit/row")
    {
        // Needs at least one payout; the first supplies the symbol, count and mini-game icon for
        // the card.
        var win = payouts[0];
        (Name, Width, Height) = ($"{win.Symbol} {win.Count}", width, win.MiniGameIcon == null ? LowHeight : GameHeight);
        // Each symbol after the first adds only 0.86 of a side to the row. At width 160, three
        // symbols get (160 - 24) / 2.72 = 50 each.
        float side = Math.Min(SymbolSide, (width - Margin) / (1 + (win.Count - 1) * Overlap));
        symbols =
        [
            .. Enumerable
                .Range(0, win.Count)
                .Select(i =>
                    Add(
                        new WinSymbolBehavior(win.Symbol)
                        {
                            X = (i - (win.Count - 1) / 2f) * side * Overlap,
                            Y = Height / 2 - SymbolsDrop,
                            Scale = side / RigSide,
                        }
                    )
                ),
        ];
        if (win.MiniGameIcon != null)
            Add(new KitIcon(win.MiniGameIcon, GameSide) { Y = -14 });

        var prize = Add(new Row(8) { Y = PrizeRise - Height / 2 });
        foreach (var payout in payouts)
        {
            if (payout.Icon != null)
                prize.Add(new KitIcon(payout.Icon, 50));
            prize.Add(new Caption(() => payout.AmountText, Styles.Body with { Weight = FontWeight.Black }));
        }
        // Arranged after the last prize is added, because the scale depends on the row's full
        // width.
        prize.Arrange();
        // Only shrinks: at width 248, a row 400 wide gets 200 / 400 = 0.5.
        prize.Scale = Math.Min(1, (width - 2 * Margin) / prize.Width);
        Clicked += () =>
        {
            foreach (var symbol in symbols)
                symbol.Cheer();
        };
    }
}
