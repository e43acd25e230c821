using Hopreel.Game.Slot.Rules;

namespace Hopreel.Game.Slot.Wins;

/// <summary>A copy of a winning symbol in front of its tile on the reel. Has several animations for wins.</summary>
public sealed class WinSymbolBehavior : Skeleton
{
    const float PulseTime = .15f,
        BlinkTime = .25f,
        GrowTime = .2f,
        RiseTime = .4f,
        FallTime = .35f;

    /// <summary>The animation is paused at first, so that the copy looks like its tile.</summary>
    public WinSymbolBehavior(Symbols id)
        : base($"symbols/{id.FileName()}", "win") => Player.Speed = 0;

    /// <summary>Grows and shrinks a little, a few times.</summary>
    public void Pulse() => this.ScaleTo(Scale * 1.15f, PulseTime).Ease(Ease.OutSine).Loop(4, backAndForth: true);

    /// <summary>Fades in and out until it is removed. For a symbol that may still become part of a win.</summary>
    public void Blink()
    {
        Opacity = 0;
        this.FadeTo(1, BlinkTime).Ease(Ease.InSine).Loop(backAndForth: true);
    }

    /// <summary>Plays the symbol's own animation for wins, from content/rigs/symbols.</summary>
    public void Cheer()
    {
        Player.Speed = 1;
        Player.Play("win");
        Player.Queue("cheer");
    }

    public void CheerWithStars()
    {
        Cheer();
        Add(Sparkle.StarBurst(9));
    }

    /// <summary>Grows, jumps up to one point, drops to another and is removed there.</summary>
    public Tween Jump(Vector2 top, Vector2 bottom)
    {
        float size = Scale;
        return new Sequence(this)
            .Append(this.ScaleTo(size * 1.5f, GrowTime).Ease(Ease.OutBack))
            .Append(this.MoveTo(top.X, top.Y, RiseTime).Ease(Ease.OutQuad))
            .Join(this.RotateTo(-360, RiseTime + FallTime).Ease(Ease.Linear))
            .Append(this.MoveTo(bottom.X, bottom.Y, FallTime).Ease(Ease.InQuad))
            .Join(this.ScaleTo(size * .6f, FallTime).Ease(Ease.InQuad))
            .OnComplete(Destroy);
    }
}
