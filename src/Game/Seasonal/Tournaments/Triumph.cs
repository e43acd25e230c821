using Hopreel.Game.Social.Ranks;

namespace Hopreel.Game.Seasonal.Tournaments;

/// <summary>Celebrates a first place: the winners stand in bright light, and the best gets a crown. It ends after a few seconds, or with a tap.</summary>
sealed class Triumph : SceneObject
{
    const float RibbonY = 560, StandY = -90, StandScale = 1.7f, Darkness = .9f;

    /// <summary>The crown: its final height above the foot of the stand, its size, and how far it falls.</summary>
    const float CrownY = 318, CrownSide = 112, Fall = 520;

    /// <summary>Seconds until the crown falls, for its fall, for the whole celebration, and for fading out.</summary>
    const float Crowning = 1.3f, Falling = .55f, Length = 5, Leaving = .3f;

    /// <param name="showWinners">Shows the winners on the given stand.</param>
    public Triumph(Action<WinnersStand> showWinners)
    {
        Anchor = Anchor.Fill;
        var dusk = Add(new Cover { Colour = Styles.Dusk.WithAlpha((byte)(byte.MaxValue * Darkness)) });
        Add(Sparkle.Rays(1400));
        var sky = Add(new SceneObject("Fireworks") { Y = RibbonY });
        var stand = Add(new WinnersStand { Y = StandY, Scale = StandScale });
        var crown = stand.Add(new KitIcon("icons/crown", CrownSide) { Anchor = Anchor.Bottom, Y = CrownY + Fall, Active = false });
        var ribbon = Add(new SkeletalTitle { Y = RibbonY });
        ribbon.SetData(Language.Get("event.First"), "bigwin");

        showWinners(stand);
        stand.ScaleFrom(0, .5f).Ease(Ease.OutBack);
        ribbon.RunTitleSkeletal(sound: "Jackpot");
        Fireworks.Chain(sky);
        new Sequence(this)
            .Wait(Crowning)
            .Call(() => crown.Active = true)
            .Append(crown.MoveYTo(CrownY, Falling).Ease(Ease.OutBounce))
            .Call(() =>
            {
                AudioManager.PlayUISound("applause");
                crown.Add(Sparkle.StarBurst());
                Add(Sparkle.ConfettiRain());
            })
            .Wait(Length - Crowning - Falling)
            .Call(Leave);
        dusk.Tapped += Leave;
    }

    void Leave()
    {
        this.KillTweens();
        this.FadeTo(0, Leaving).OnComplete(Destroy);
    }
}
