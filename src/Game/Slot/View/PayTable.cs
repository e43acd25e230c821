using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.Wins;

namespace Hopreel.Game.Slot.View;

/// <summary>Shows in pictures what a machine pays: a card for each win, and the course of the paylines if there are several.</summary>
public sealed class PayTable : Column
{
    const float CardGap = 14,
        LineWidth = 136,
        IconSide = 110,
        WildScale = .55f,
        CarrotSide = 56;

    /// <summary>Maximum number of cards side by side.</summary>
    const int MaxCardsPerRow = 3;

    /// <param name="controls">The bet for which the wins are shown.</param>
    public PayTable(SlotMachineSettings settings, SlotControls controls, float width)
        : base(CardGap)
    {
        if (controls.HasBetOptions)
            Add(
                new Row(CardGap)
                {
                    Children =
                    [
                        new Caption("Slot.Total", Styles.Body),
                        new KitIcon("icons/carrot", CarrotSide),
                        new Label(Language.FormatNumber(controls.TotalBet), Styles.Body),
                    ],
                }
            );
        var wins = Payout.GetAll(settings, controls.SelectedLinesCount, controls.LineBet).ToArray();
        // Sorts the wins into groups: one for each symbol that has several wins, one for
        // other wins that pay at once, and one for other wins that open a mini-game.
        foreach (var group in wins.GroupBy(win => wins.Count(other => other.Symbol == win.Symbol) > 1 ? win.Symbol : (object)(win.MiniGameIcon != null)))
        foreach (var row in group.GroupBy(win => (win.Symbol, win.Count)).Chunk(MaxCardsPerRow))
            Add(new Row(CardGap) { Children = [.. row.Select(payouts => new PayCard([.. payouts], (width - CardGap * (row.Length - 1)) / row.Length))] });

        if (settings.wildShare > 0)
            AddExplanation(
                new SceneObject
                {
                    Width = IconSide,
                    Height = IconSide,
                    Children = [new Skeleton("symbols/wild", "cheer") { Scale = WildScale }],
                },
                "Slot.Wild"
            );
        int[][] paylines = settings.CreateLines();
        if (paylines.Length > 1)
        {
            var lines = new Grid(columns: (int)(width / LineWidth), gap: CardGap);
            for (int i = 0; i < paylines.Length; i++)
                lines.Add(new LinePicture(paylines[i], SlotLineRenderer.ColourOf(i + 1)));
            Add(lines);
        }
        if (settings.countedRows.Length > 1)
            AddExplanation(new KitIcon("icons/coins", IconSide), "Slot.AllRows");

        void AddExplanation(SceneObject picture, string textKey) =>
            Add(new Row(3 * CardGap) { Children = [picture, new Caption(textKey) { MaxWidth = width - 2 * IconSide }] });
    }
}
