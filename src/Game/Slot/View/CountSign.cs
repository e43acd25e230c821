using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Slot.Statistics;

namespace Hopreel.Game.Slot.View;

/// <summary>
/// A small sign above the reels with something that the machine counts for a feature, such as
/// a quest. When its goal is reached, it tells the player that a gift is waiting on the map.
/// </summary>
sealed class CountSign : Button
{
    const float BarWidth = 130, BarHeight = 42, IconSide = 64, AddedY = -60, AddedSeconds = .9f;

    readonly SymbolCount count;
    readonly KitIcon icon = new("icons/gift", IconSide) { Anchor = Anchor.Left, X = 30, Y = 2 };
    readonly KitBar bar = new(BarWidth, BarColour.Gold) { X = 22, Y = 1, Height = BarHeight };
    int shown;
    bool isFull;

    public CountSign(SymbolCount count) : base("kit/banner-small")
    {
        this.count = count;
        (Name, Width, Active) = ("Count", BarWidth + 66, false);
        bar.Words.Style = Styles.SmallButton with { Size = 28 };
        bar.Words.Width = -24;
        WhenClicked = () => UIGameWindow.Instance!.ShowBubble(this, isFull ? "Slot.Count.Done.Tip" : count.Tip!());
        Add(bar, icon);
    }

    public void Show()
    {
        Active = count.IsOn();
        if (!Active) return;
        shown = count.Taken() + count.Waiting;
        isFull = shown >= count.Goal();
        Touchable = isFull || count.Tip != null;
        icon.Picture = App.Art.Get(isFull ? "icons/gift" : count.Icon());
        (bar.Max, bar.Value) = (count.Goal() ?? 0, shown);
        bar.Words.Text = isFull ? Language.Get("Slot.Count.Done") : count.Goal() is { } goal ? $"{shown}/{goal}" : Language.Number(shown);
    }

    /// <summary>Shows the count after a spin, and what the spin has added.</summary>
    public void Follow()
    {
        var (wasThere, before) = (Active, shown);
        Show();
        if (!Active) return;
        if (!wasThere) this.ScaleFrom(0, .4f).Ease(Ease.OutBack);
        if (shown <= before) return;
        icon.ScaleFrom(1.5f, .45f).Ease(Ease.OutBack);
        var added = Add(new Label($"+{shown - before}", Styles.Gold) { Y = AddedY });
        added.ScaleFrom(0, .3f).Ease(Ease.OutBack);
        added.FadeTo(0, .3f).Delay(AddedSeconds).OnComplete(added.Destroy);
    }
}
