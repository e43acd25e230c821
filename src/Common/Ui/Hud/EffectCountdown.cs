using Hopreel.Common.Ui.Tooltips;

namespace Hopreel.Common.Ui.Hud;

/// <summary>
/// A sign that counts down a timed effect, such as the luck of a rainbow, and is visible only while the effect runs. It belongs in a <see cref="Row"/>, where
/// it unfolds at the start and folds at the end, so that its neighbours glide to their new places. A tap explains the effect.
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

    /// <summary>How far the sign is unfolded, from 0 to 1.</summary>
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
        Unfold(followed.IsRunning ? 1 : 0);
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        float step = App.Clock.Delta / UnfoldSeconds;
        Unfold(Math.Clamp(unfolded + (Effect.IsRunning ? step : -step), 0, 1));
    }

    // Activates the sign at the start, so that OnUpdate can unfold it. While the sign's window is closed, it has its final size at once.
    void OnEffectChanged(bool runs)
    {
        float final = runs ? 1 : 0;
        Unfold(Parent!.IsActiveInTree ? unfolded : final);
    }

    /// <param name="share">How far to unfold the sign, from 0 to 1.</param>
    void Unfold(float share)
    {
        unfolded = share;
        Active = share > 0 || Effect.IsRunning;
        // The sign fades in during the second half, because it is narrower than its content before.
        Opacity = 2 * share - 1;
        // The full width depends on the time, which is longer when it includes hours. A folded sign also takes back the row's gap beside it, so that its
        // neighbours do not move when it becomes inactive.
        float gap = ((Row)Parent!).Gap;
        Width = float.Lerp(-gap, TimeX + time.PreferredSize.X + Margin, Ease.InOutSine.At(share));
        // The row does not place inactive signs. This is where the sign will appear, because the reward that starts the effect flies there: half a gap beyond the
        // row's end, because the row is centred and will grow on both sides.
        if (!Active)
            Position = new(gap / 2, 0);
    }
}
