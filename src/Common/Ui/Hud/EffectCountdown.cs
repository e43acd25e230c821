using Hopreel.Common.Ui.Tooltips;

namespace Hopreel.Common.Ui.Hud;

/// <summary>Counts down a timed effect, such as the luck of a rainbow. Visible only while the effect runs. A tap explains the effect.</summary>
public sealed class EffectCountdown : Button
{
    const float IconSide = 70,
        IconX = 32,
        TimeX = 72,
        Margin = 30;

    readonly Goods goods;
    readonly Caption time;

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
        followed.Changed += ShowOrHide;
        WhenDestroyed(() => followed.Changed -= ShowOrHide);
        ShowOrHide(followed.IsRunning);
    }

    // Adapts the width to the text, which is wider when it includes hours.
    protected override void OnUpdate()
    {
        base.OnUpdate();
        Width = TimeX + time.PreferredSize.X + Margin;
    }

    void ShowOrHide(bool runs)
    {
        Active = runs;
        // Puts the hidden countdown where it will appear, because the reward that starts the effect flies there. The centred row will grow on both sides, so
        // that place is half a gap beyond the row's present end.
        if (!runs)
            Position = new((Parent as Row)?.Gap / 2 ?? 0, 0);
    }
}
