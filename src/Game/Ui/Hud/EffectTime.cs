namespace Hopreel.Game.Ui.Hud;

/// <summary>How long something that lasts still helps the player. Nothing is seen when it does not; a tap tells what it does.</summary>
public sealed class EffectTime : SceneObject
{
    const float SignWidth = 176;

    readonly Func<GameController, TimedEffect> effect;
    readonly Button sign;

    /// <param name="name">HUD.NAME.Tip tells what it does.</param>
    EffectTime(string name, Goods goods, Func<GameController, TimedEffect> effect)
    {
        this.effect = effect;
        sign = new("kit/banner-small")
        {
            Name = name, Width = SignWidth, Active = false,
            Children =
            [
                new KitIcon(goods.Icon, 70) { Anchor = Anchor.Left, X = 28, Y = 3 },
                new Caption("", Styles.Time with { Size = 32 }) { X = 24, Y = 3, Components = [new Countdown(() => Effect.SecondsLeft)] },
            ],
        };
        sign.Clicked += () => UIGameWindow.Instance!.ShowBubble(sign, $"HUD.{name}.Tip");
        Add(sign);
    }

    TimedEffect Effect => effect(GameController.Instance!);

    /// <summary>What the player collects for quests and the like counts twice.</summary>
    public static EffectTime OfDoubleCollect() => new("DoubleCollect", Goods.DoubleCollect, game => game.DoubleChip);

    /// <summary>A rainbow brings luck at the machine.</summary>
    public static EffectTime OfRainbow() => new("RainbowTime", Goods.Rainbow, game => game.TimedRainbow);

    protected override void OnUpdate()
    {
        sign.Active = Effect.IsRunning;
        Width = sign.Active ? SignWidth : 0;
    }
}
