namespace Hopreel.Common.Ui.Hud;

/// <summary>How long something that lasts still helps the player. It is there only while it does; a tap tells what it does.</summary>
public sealed class EffectTime : Button
{
    const float IconSide = 70, IconX = 32, TimeX = 72, Margin = 30;

    readonly Func<GameController, TimedEffect> effect;
    readonly Caption time;

    /// <param name="name">HUD.NAME.Tip tells what it does.</param>
    EffectTime(string name, Goods goods, Func<GameController, TimedEffect> effect) : base("kit/banner-small")
    {
        (Name, this.effect, Anchor) = (name, effect, Anchor.Right);
        Add(new KitIcon(goods.Icon, IconSide) { Anchor = Anchor.Left, X = IconX, Y = 3 });
        time = Add(new Caption("", Styles.Number) { Anchor = Anchor.Left, Pivot = Anchor.Left.Min, X = TimeX, Y = 3, Components = [new Countdown(() => Effect.SecondsLeft)] });
        Clicked += () => UIGameWindow.Instance!.ShowBubble(this, $"HUD.{name}.Tip");
    }

    TimedEffect Effect => effect(GameController.Instance!);

    /// <summary>What the player collects for quests and the like counts twice.</summary>
    public static EffectTime OfDoubleCollect() => new("DoubleCollect", Goods.DoubleCollect, game => game.DoubleChip);

    /// <summary>A rainbow brings luck at the machine.</summary>
    public static EffectTime OfRainbow() => new("RainbowTime", Goods.Rainbow, game => game.TimedRainbow);

    protected override void OnCreate()
    {
        base.OnCreate();
        var followed = Effect;
        followed.Changed += Follow;
        WhenDestroyed(() => followed.Changed -= Follow);
        Follow(followed.IsRunning);
    }

    // Hours take more room.
    protected override void OnUpdate()
    {
        base.OnUpdate();
        Width = TimeX + time.PreferredSize.X + Margin;
    }

    void Follow(bool runs)
    {
        Active = runs;
        // What brings it flies to where it will be: a row that is centred makes room for one more on both sides.
        if (!runs) Position = new((Parent as Row)?.Gap / 2 ?? 0, 0);
    }
}
