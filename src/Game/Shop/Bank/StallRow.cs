namespace Hopreel.Game.Shop.Bank;

/// <summary>A row of the stall: a picture, a few words, and a button on the right.</summary>
abstract class StallRow : KitRow
{
    protected const float PictureSide = 124, NameWidth = 260, ButtonWidth = 244;

    const float RowHeight = 158, PartsGap = 14, BurstSide = 84;

    protected StallRow() : base(PopupPanel.ContentWidth, RowHeight) => Gap = PartsGap;

    protected static Caption Words(string textKey) => new(textKey) { Width = NameWidth, Wrap = true, Align = Anchor.Left };

    /// <summary>Null for what stays.</summary>
    protected static Caption? TimeLeft(Func<int?> seconds) => seconds() == null ? null : new("", Styles.Small) { Components = [new Countdown(seconds)] };

    /// <param name="percent">How much less it costs now; 0 when it never cost more.</param>
    /// <param name="words">Below each other. Those that are null are left out.</param>
    /// <returns>What holds the words.</returns>
    protected Column Show(SceneObject picture, int percent, KitSmallButton button, params ReadOnlySpan<SceneObject?> words)
    {
        DestroyChildren();
        var column = new Column(gap: 2) { Width = NameWidth, Align = Anchor.Left };
        foreach (var line in words)
            if (line != null) column.Add(line);
        if (percent > 0) picture.Add(new Burst($"−{percent}%", BurstSide) { Anchor = Anchor.TopLeft, X = 8, Y = -16 });
        Add(picture, column, new Space(), button);
        return column;
    }
}
