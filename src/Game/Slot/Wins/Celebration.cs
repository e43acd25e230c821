/*
 * Plays a show that the constructor schedules as a whole: ribbon, amount and coin shower start
 * there, and ribbon and amount shrink away after DurationSeconds. The object destroys itself a
 * little later, or sooner if FadeAway is called. The Greatest style adds fireworks and confetti.
 */
namespace Hopreel.Game.Slot.Wins;

/// <summary>Celebrates a great win in front of the machine: a ribbon, the amount counting up, and coins that fly up and fall. Removes itself.</summary>
public sealed class Celebration : SceneObject
{
    /// <summary>Seconds until the ribbon disappears. The last coins fall a little longer.</summary>
    public const float DurationSeconds = 2.6f;

    const float RibbonY = 505,
        AmountY = 285,
        ShowerY = -300,
        AmountDelay = .45f,
        FadeSeconds = .2f;

    const int WonCoinsPerThrownCoin = 16,
        MaxThrownCoins = 60;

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
        // The style must have a TitleKey, as Great and Greatest do; it is null in the lesser
        // styles.
        ribbon.SetData(Language.Get(style.TitleKey!), style.RibbonSkin);
        ribbon.RunTitleSkeletal(sound: null);
        var amount = Add(
            new Label("0", Styles.Logo with { Size = 190, Outline = 16, Shadow = 12 })
            {
                Y = AmountY,
                Width = 900,
                Height = 220,
                Scale = 0,
            }
        );

        amount.ScaleTo(1, .35f).Delay(AmountDelay).Ease(Ease.OutBack);
        // Counting starts while the amount is still at scale 0. In the Great style it ends after
        // 1.6 s, so the pop of .5 s is over before the shrinking at 2.6 s.
        Tweens
            .Count(0, coins, style.CountingSeconds, value => amount.Text = Language.FormatNumber(value), this)
            .OnComplete(() =>
            {
                amount.ScaleFrom(1.25f, .5f).Ease(Ease.OutElastic);
                AudioManager.PlayUISound("applause");
            });
        foreach (var part in (SceneObject[])[ribbon, amount])
            part.ScaleTo(0, .25f).Delay(DurationSeconds).Ease(Ease.InBack);
        // A win of 960 coins reaches the cap of 60; one below 16 throws none.
        new Sequence(this).Wait(.15f).Call(() => shower.Jump(Math.Min(coins / WonCoinsPerThrownCoin, MaxThrownCoins)));
        // The last coins are off the screen after about 3.1 s.
        this.DestroyAfter(DurationSeconds + 1.4f);
    }

    /// <summary>Ends the celebration early.</summary>
    public void FadeAway()
    {
        this.KillTweens();
        this.FadeTo(0, FadeSeconds).OnComplete(Destroy);
    }
}
