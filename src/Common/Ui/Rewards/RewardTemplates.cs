namespace Hopreel.Common.Ui.Rewards;

/// <summary>Registers the templates of the rewards that fly to their counters. Each reward has the size of a counter's icon.</summary>
public static class RewardTemplates
{
    const float Side = 84,
        TumbleTime = .45f;

    public static void Register()
    {
        App.Templates.Register("FlyCoin", TumblingCoin);
        Add("FlyStar", "icons/stars");
        Add("FlyChip", "icons/chip");
        foreach (var goods in Goods.All)
            Add($"Effect{goods.Name}", goods.Icon);
    }

    static SceneObject TumblingCoin()
    {
        var coin = new TurningCoin { Anchor = Anchor.Fill };
        Tweens.Value(0, MathF.PI, TumbleTime, angle => coin.Angle = angle, coin).Ease(Ease.Linear).Loop();
        return Flyer(coin);
    }

    static void Add(string name, string picture) => App.Templates.Register(name, () => Flyer(new Image(picture) { Anchor = Anchor.Fill }));

    // The picture is a child, so that a trail can lie behind it.
    static SceneObject Flyer(SceneObject picture) =>
        new()
        {
            Width = Side,
            Height = Side,
            Children = [picture],
        };
}
