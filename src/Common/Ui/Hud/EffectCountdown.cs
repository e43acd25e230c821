using Hopreel.Common.Ui.Tooltips;

namespace Hopreel.Common.Ui.Hud;

/// <summary>
/// Counts down a timed effect, such as the luck of a rainbow. Visible only while the effect runs: it unfolds at the start and folds at the end, so that its
/// neighbours glide to their new places. A tap explains the effect.
/// </summary>
public sealed class EffectCountdown : Button
{
    const float IconSide = 70,
        IconX = 32,
        TimeX = 72,
        Margin = 30,
        UnfoldSeconds = .35f;

    readonly Goods goods;
    readonly Caption time;

    /// <summary>How far the countdown is unfolded, from 0 to 1.</summary>
    float unfolded;

    /// <param name="name">Name of the object. The text that explains the effect has the key "HUD.NAME.Tip".</param>
    EffectCountdown(string name, Goods goods)
        : base("kit/banner-small")
    {
        (Name, this.goods, Anchor) = (name, goods, Anchor.Right);
        Add(
            new KitIcon(goods.Icon, IconSide)
            {
                Anchor = Anchor.Left,
                X = IconX,
                Y = 3,
            }
        );
        time = Add(
            new Caption("", Styles.Number)
            {
                Anchor = Anchor.Left,
                Pivot = Anchor.Left.Min,
                X = TimeX,
                Y = 3,
                Components = [new Countdown(() => Effect.SecondsLeft)],
            }
        );
        Clicked += () =>
        {
            TooltipsController.MarkAsKnown(name);
            UIGameWindow.Instance!.ShowBubble(this, $"HUD.{name}.Tip");
        };
    }

    TimedEffect Effect => goods.Effect!(GameController.Instance);

    float Gap => (Parent as Row)?.Gap ?? 0;

    /// <summary>Creates the countdown for the effect that doubles everything collected for quests and events.</summary>
    public static EffectCountdown OfDoubleCollect() => new("DoubleCollect", Goods.DoubleCollect);

    /// <summary>Creates the countdown for the rainbow, which brings the player luck at the slot machine.</summary>
    public static EffectCountdown OfRainbow() => new("RainbowTime", Goods.Rainbow);

    protected override void OnCreate()
    {
        base.OnCreate();
        var followed = Effect;
        followed.Changed += OnEffectChanged;
        WhenDestroyed(() => followed.Changed -= OnEffectChanged);
        if (followed.IsRunning)
            unfolded = 1;
        else
            Hide();
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        unfolded = Math.Clamp(unfolded + App.Clock.Delta / (Effect.IsRunning ? UnfoldSeconds : -UnfoldSeconds), 0, 1);
        // Is invisible while it is narrower than its content.
        Opacity = 2 * unfolded - 1;
        // The width depends on the text, which is longer when it includes hours. Folded, the countdown also takes back the gap to its neighbour.
        Width = float.Lerp(-Gap, TimeX + time.PreferredSize.X + Margin, Ease.InOutSine.At(unfolded));
        if (unfolded == 0)
            Hide();
    }

    void OnEffectChanged(bool runs)
    {
        Active |= runs;
        // Nobody sees the countdown unfold or fold while its window is closed.
        if (!IsActiveInTree)
            unfolded = runs ? 1 : 0;
    }

    // Puts the hidden countdown where it will appear, because the reward that starts the effect flies there. The centred row will grow on both sides, so that
    // place is half a gap beyond the row's present end.
    void Hide()
    {
        (Active, Width) = (false, -Gap);
        Position = new(Gap / 2, 0);
    }
}
