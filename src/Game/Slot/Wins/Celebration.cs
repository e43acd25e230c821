namespace Hopreel.Game.Slot.Wins;

/// <summary>Celebrates a great win in front of the machine: a ribbon, the amount counting up, and coins that fly up and fall. Removes itself.</summary>
public sealed class Celebration : SceneObject
{
    /// <summary>Seconds until the ribbon disappears. The last coins fall a little longer.</summary>
    public const float Length = 2.6f;

    const float RibbonY = 505, AmountY = 285, ShowerY = -300, AmountDelay = .45f;

    const int CoinsPerThrown = 16, MostThrown = 60;

    public Celebration(int coins, WinStyle style)
    {
        Anchor = Anchor.Fill;
        if (style == WinStyle.Greatest)
        {
            Fireworks.Chain(Add(new SceneObject("Fireworks") { Y = RibbonY }));
            Add(Sparkle.ConfettiRain());
        }
        var shower = Add(new CoinShower { Y = ShowerY });
        var ribbon = Add(new SkeletalTitle { Y = RibbonY });
        ribbon.SetData(Language.Get(style.Title!), style.Ribbon);
        ribbon.RunTitleSkeletal(sound: null);
        var amount = Add(new Label("0", Styles.Logo with { Size = 190, Outline = 16, Shadow = 12 }) { Y = AmountY, Width = 900, Height = 220, Scale = 0 });

        amount.ScaleTo(1, .35f).Delay(AmountDelay).Ease(Ease.OutBack);
        Tweens.Count(0, coins, style.Counting, value => amount.Text = Language.Number(value), amount)
            .OnComplete(() =>
            {
                amount.ScaleFrom(1.25f, .5f).Ease(Ease.OutElastic);
                AudioManager.PlayUISound("applause");
            });
        foreach (var part in (SceneObject[])[ribbon, amount]) part.ScaleTo(0, .25f).Delay(Length).Ease(Ease.InBack);
        new Sequence(this).Wait(.15f).Call(() => shower.Jump(Math.Min(coins / CoinsPerThrown, MostThrown)));
        this.DestroyAfter(Length + 1.4f);
    }
}
