using Hopreel.Game.Social.Ranks;

namespace Hopreel.Game.Seasonal.Tournaments;

/// <summary>
/// Celebrates a first place: the winners stand in bright light, and the best gets a crown. The celebration ends after a few seconds, or with a tap.
/// </summary>
sealed class VictoryCelebration : SceneObject
{
    const float RibbonY = 560,
        StandY = -90,
        StandScale = 1.7f,
        Darkness = .9f;

    /// <summary>The final height of the crown above the foot of the stand.</summary>
    const float CrownY = 318;

    const float CrownSide = 112;

    /// <summary>How far the crown falls.</summary>
    const float Fall = 520;

    /// <summary>Seconds from the beginning of the celebration until the crown falls.</summary>
    const float CrownDelay = 1.3f;

    const float CrownFallSeconds = .55f;

    /// <summary>Seconds from the beginning of the celebration until it fades out.</summary>
    const float DurationSeconds = 5;

    const float FadeSeconds = .3f;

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

    // Ends the celebration when its window closes. Otherwise the applause would be heard on the map.
    protected override void OnDisable() => Destroy();

    void FadeAway()
    {
        this.KillTweens();
        this.FadeTo(0, FadeSeconds).OnComplete(Destroy);
    }
}
