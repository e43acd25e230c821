namespace Hopreel.Game.Shop.Bank;

/// <summary>Base of the shop's rows: a picture, a few words, and a button on the right.</summary>
abstract class ShopRow : KitRow
{
    protected const float PictureSide = 124,
        NameWidth = 260,
        ButtonWidth = 244;

    const float RowHeight = 158,
        PartsGap = 14,
        BurstSide = 84;

    protected ShopRow()
        : base(PopupPanel.ContentWidth, RowHeight) => Gap = PartsGap;

    protected static Caption CreateText(string textKey) =>
        new(textKey)
        {
            Width = NameWidth,
            Wrap = true,
            Align = Anchor.Left,
        };

    /// <summary>Returns a countdown to the end of a sale. Null if the sale has no end.</summary>
    protected static Caption? CreateCountdown(Func<int?> seconds) =>
        seconds() == null ? null : new("", Styles.Small) { Components = [new Countdown(seconds, "Shop.TimeLeft")] };

    /// <param name="percent">The discount in percent; 0 for none.</param>
    /// <param name="words">Lines of words, from top to bottom. Those that are null are left out.</param>
    /// <returns>The column with the words.</returns>
    protected Column Show(SceneObject picture, int percent, KitSmallButton button, params ReadOnlySpan<SceneObject?> words)
    {
        DestroyChildren();
        var column = new Column(gap: 2) { Width = NameWidth, Align = Anchor.Left };
        foreach (var line in words)
            if (line != null)
                column.Add(line);
        if (percent > 0)
            picture.Add(
                new Burst($"−{percent}%", BurstSide)
                {
                    Anchor = Anchor.TopLeft,
                    X = 8,
                    Y = -16,
                }
            );
        Add(picture, column, new Spacer(), button);
        return column;
    }
}
