using Hopreel.Game.Social.Ranks;

namespace Hopreel.Game.Seasonal.Tournaments;

/// <summary>The first place has a moment of its own: the winners stand in the light, and the best is crowned. A tap ends it, or it goes by itself.</summary>
sealed class Triumph : SceneObject
{
    const float RibbonY = 560, StandY = -90, StandScale = 1.7f, Darkness = .9f;

    /// <summary>Of the crown, from the stand's foot: where it comes to rest, and how far above it comes from.</summary>
    const float CrownY = 318, CrownSide = 112, Fall = 520;

    /// <summary>Seconds until the crown falls, for which it does, and until all leaves.</summary>
    const float Crowning = 1.3f, Falling = .55f, Length = 5, Leaving = .3f;

    /// <param name="showWinners">On the stand that it is given.</param>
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
