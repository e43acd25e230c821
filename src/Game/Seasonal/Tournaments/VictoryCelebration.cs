using Hopreel.Game.Social.Ranks;

namespace Hopreel.Game.Seasonal.Tournaments;

/// <summary>Celebrates a first place: the winners stand in bright light, and the best gets a crown. It ends after a few seconds, or with a tap.</summary>
sealed class VictoryCelebration : SceneObject
{
    const float RibbonY = 560,
        StandY = -90,
        StandScale = 1.7f,
        Darkness = .9f;

    /// <summary>The crown: its final height above the foot of the stand, its size, and how far it falls.</summary>
    const float CrownY = 318,
        CrownSide = 112,
        Fall = 520;

    /// <summary>Seconds until the crown falls, for its fall, for the whole celebration, and for fading out.</summary>
    const float CrownDelay = 1.3f,
        CrownFallSeconds = .55f,
        DurationSeconds = 5,
        FadeSeconds = .3f;

    /// <param name="showWinners">Shows the winners on the given stand.</param>
    public VictoryCelebration(Action<WinnersStand> showWinners)
    {
        Anchor = Anchor.Fill;
        var dusk = Add(new ScreenOverlay { Colour = Styles.Backdrop.WithAlpha((byte)(byte.MaxValue * Darkness)) });
        Add(Sparkle.Rays(1400));
        var sky = Add(new SceneObject("Fireworks") { Y = RibbonY });
        var stand = Add(new WinnersStand { Y = StandY, Scale = StandScale });
        var crown = stand.Add(
            new KitIcon("icons/crown", CrownSide)
            {
                Anchor = Anchor.Bottom,
                Y = CrownY + Fall,
                Active = false,
            }
        );
        var ribbon = Add(new SkeletalTitle { Y = RibbonY });
        ribbon.SetData(Language.Get("event.First"), "bigwin");

        showWinners(stand);
        stand.ScaleFrom(0, .5f).Ease(Ease.OutBack);
        ribbon.RunTitleSkeletal(sound: "Jackpot");
        Fireworks.Chain(sky);
        new Sequence(this)
            .Wait(CrownDelay)
            .Call(() => crown.Active = true)
            .Append(crown.MoveYTo(CrownY, CrownFallSeconds).Ease(Ease.OutBounce))
            .Call(() =>
            {
                AudioManager.PlayUISound("applause");
                crown.Add(Sparkle.StarBurst());
                Add(Sparkle.ConfettiRain());
            })
            .Wait(DurationSeconds - CrownDelay - CrownFallSeconds)
            .Call(FadeAway);
        dusk.Tapped += FadeAway;
    }

    void FadeAway()
    {
        this.KillTweens();
        this.FadeTo(0, FadeSeconds).OnComplete(Destroy);
    }
}
