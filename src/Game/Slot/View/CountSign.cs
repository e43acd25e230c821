using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Slot.Statistics;

namespace Hopreel.Game.Slot.View;

/// <summary>
/// A small sign above the reels with the number of symbols that the machine has counted for a feature, such as a
/// quest. When the goal of the feature is reached, the sign tells the player that a gift is waiting on the map.
/// </summary>
sealed class CountSign : Button
{
    const float BarWidth = 130,
        BarHeight = 42,
        IconSide = 64,
        AddedY = -60,
        AddedSeconds = .9f;

    readonly SymbolCounter counter;
    readonly KitIcon icon = new("icons/gift", IconSide)
    {
        Anchor = Anchor.Left,
        X = 30,
        Y = 2,
    };
    readonly KitBar bar = new(BarWidth, BarColour.Gold)
    {
        X = 22,
        Y = 1,
        Height = BarHeight,
    };
    int shown;
    bool isFull;

    public CountSign(SymbolCounter counter)
        : base("kit/banner-small")
    {
        this.counter = counter;
        (Name, Width, Active) = ("Count", BarWidth + 66, false);
        bar.Words.Style = Styles.SmallButton with { Size = 28 };
        bar.Words.Width = -24;
        WhenClicked = () => UIGameWindow.Instance!.ShowBubble(this, isFull ? "Slot.Count.Done.Tip" : counter.TipKey!());
        Add(bar, icon);
    }

    public void Show()
    {
        Active = counter.IsShown();
        if (!Active)
            return;
        shown = counter.TakenCount() + counter.PendingCount;
        isFull = shown >= counter.Goal();
        Touchable = isFull || counter.TipKey != null;
        icon.Picture = App.Art.Get(isFull ? "icons/gift" : counter.Icon());
        (bar.Max, bar.Value) = (counter.Goal() ?? 0, shown);
        bar.Words.Text =
            isFull ? Language.Get("Slot.Count.Done")
            : counter.Goal() is { } goal ? $"{shown}/{goal}"
            : Language.FormatNumber(shown);
    }

    // Shows a lower count at once: the feature has begun anew, for example with the next season of the pass. Higher counts wait until the reels have stopped.
    protected override void OnUpdate()
    {
        base.OnUpdate();
        if (counter.TakenCount() + counter.PendingCount < shown)
            Show();
    }

    /// <summary>Shows the count after a spin, and what the spin has added.</summary>
    public void ShowAdded()
    {
        var (wasThere, before) = (Active, shown);
        Show();
        if (!Active)
            return;
        if (!wasThere)
            this.ScaleFrom(0, .4f).Ease(Ease.OutBack);
        if (shown <= before)
            return;
        icon.ScaleFrom(1.5f, .45f).Ease(Ease.OutBack);
        var added = Add(new Label($"+{shown - before}", Styles.Gold) { Y = AddedY });
        added.ScaleFrom(0, .3f).Ease(Ease.OutBack);
        added.FadeTo(0, .3f).Delay(AddedSeconds).OnComplete(added.Destroy);
    }
}
