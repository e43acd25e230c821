/*
 * Fills the juggler with carrots at even intervals, then takes them out one by one. DropLeftmost
 * must come before any tween on a carrot, because Juggler sets the position of those it still
 * holds in its updates. Eat returns at once, and its tweens end within the waits that follow.
 */
namespace Hopreel.Game.Ads.Acts;

/// <summary>A bear juggles more and more carrots. A hungry rabbit beside him eats them all.</summary>
sealed class JugglingBear : Act
{
    const int Carrots = 6;
    const float CarrotSide = 75,
        FezHeight = 320,
        Bounce = 80;

    readonly Juggler bear = new() { Y = Floor, Scale = 2 };
    readonly RabbitInHat rabbit = new() { X = -390, Y = Floor - 120 };

    public JugglingBear()
    {
        rabbit.StartIdling();
        Add(bear, rabbit);
    }

    protected override IEnumerator<Wait> Play()
    {
        while (bear.Count < Carrots)
        {
            bear.Give(new KitIcon("icons/carrot", CarrotSide));
            Sound("spoonSwing");
            // A round trip takes 2 * .9 = 1.8 seconds, so six carrots .3 seconds apart are spread
            // evenly.
            yield return Wait.Seconds(2 * Juggler.ThrowSeconds / Carrots);
        }
        yield return Wait.Seconds(1);
        // Leaves one carrot for the fall onto the fez.
        while (bear.Count > 1)
        {
            Eat(bear.DropLeftmost());
            yield return Wait.Seconds(.42f);
        }
        yield return Wait.Seconds(.5f);

        var last = bear.DropLeftmost();
        // Adds the offset between Y and LocalPosition.Y, because FezHeight is measured like the
        // positions that Juggler sets.
        last.MoveTo(0, last.Y + FezHeight - last.LocalPosition.Y, .4f).Ease(Ease.InQuad);
        yield return Wait.Seconds(.4f);
        Sound("woodenSpoonHit");
        last.MoveYTo(last.Y + Bounce, .2f);
        yield return Wait.Seconds(.2f);
        Eat(last);
        bear.Player.Play("wave");
        yield return Wait.Seconds(.3f);
        Applaud();
    }

    void Eat(SceneObject carrot)
    {
        rabbit.PlayOnce("hatjump1");
        // Uses world positions, because the carrot is still a child of the scaled bear and the
        // rabbit is not.
        carrot.WorldMoveTo(rabbit.WorldPosition + new Vector2(0, 2.3f), .25f).Ease(Ease.InQuad);
        carrot
            .ScaleTo(.3f, .25f)
            .OnComplete(() =>
            {
                carrot.Destroy();
                Sound("rabbitClick");
            });
    }
}
