/*
 * Plays three strikes on one pad. In Play, two swings of a separate spoon send the puck part of
 * the way up and back to Foot, then the rabbit hops onto the pad and the puck goes all the way to
 * Top. Press only animates the pad; Play moves the puck itself, so their timing has to be kept in
 * step there.
 */
namespace Hopreel.Game.Ads.Acts;

/// <summary>A bear hits a high striker with all his strength, but the bell does not ring. Then a rabbit sits down on the pad, and it rings.</summary>
sealed class StrongRabbit : Act
{
    const float TowerX = 250,
        Foot = Floor + 110,
        Top = Foot + 920,
        BellY = Foot + 1065,
        PadX = -40,
        RabbitStartX = 880;

    readonly Skeleton bear = new("bear")
    {
        X = -330,
        Y = Floor + 40,
        Scale = 1.3f,
    };
    readonly RabbitInHat rabbit = new()
    {
        X = RabbitStartX,
        Y = Floor - 40,
        Scale = .8f,
    };
    readonly Image pad = new("acts/pad")
    {
        X = PadX,
        Y = Floor,
        Pivot = new(.5f, 0),
        Scale = 1.2f,
    };
    readonly Image puck = new("acts/puck") { X = TowerX, Y = Foot };
    readonly Image bell = new("acts/bell") { X = TowerX, Y = BellY };

    public StrongRabbit()
    {
        bear.Player.Skin = "artist";
        bear.Player.Play("idle", loop: true);
        rabbit.StartIdling();
        Add(
            bell,
            new Image("acts/tower")
            {
                X = TowerX,
                Y = Floor - 30,
                Pivot = new(.5f, 0),
            },
            puck,
            pad,
            bear,
            rabbit
        );
    }

    protected override IEnumerator<Wait> Play()
    {
        yield return Wait.Seconds(.4f);
        foreach (float height in (float[])[.35f, .7f])
        {
            var spoon = new Skeleton("woodenspoon", "WoodenSpoonAttack")
            {
                X = PadX,
                Y = Floor - 70,
                ScaleX = -1.3f,
                ScaleY = 1.3f,
            };
            Add(spoon).DestroyAfter(.9f);
            Sound("spoonSwing");
            yield return Wait.Seconds(.62f);
            Press();
            Sound("woodenSpoonHit");
            // Top is 920 above Foot, so the two strikes peak at 322 and 644 above Foot and neither
            // reaches the bell.
            float peak = Foot + (Top - Foot) * height;
            puck.MoveYTo(peak, .45f);
            yield return Wait.Seconds(.45f);
            puck.MoveYTo(Foot, .45f).Ease(Ease.InQuad);
            yield return Wait.Seconds(.5f);
            Sound("spoonKnock");
        }

        for (int i = 0; i < 3; i++)
        {
            rabbit.PlayOnce("hatjump1");
            // Each hop covers a third of 880 - (-40) = 920, about 307. The .4 s wait outlasts the
            // .35 s move, so the next hop reads rabbit.X at rest. With a wait shorter than the
            // move, the rabbit would stop short of the pad.
            rabbit.MoveXTo(rabbit.X - (RabbitStartX - PadX) / 3, .35f).Ease(Ease.Linear);
            yield return Wait.Seconds(.4f);
        }
        rabbit.MoveYTo(Floor + 70, .15f);
        Press();
        Sound("rabbitClick");
        yield return Wait.Seconds(.5f);

        puck.MoveYTo(Top, .18f).Ease(Ease.InQuad);
        yield return Wait.Seconds(.18f);
        Sound("bell_ring");
        // The stars take the bell's position here, before the move below carries the bell away.
        Add(Sparkle.StarBurst(24)).Position = bell.Position;
        bell.RotateTo(720, 1);
        bell.MoveTo(-200, 1300, 1);
        bear.Player.Play("wave");
        rabbit.PlayOnce("hatjump3");
        yield return Wait.Seconds(.3f);
        Applaud();
        Fireworks.Chain(this);
    }

    void Press()
    {
        // Squashes the pad at once, then lets it spring back to 1.2, the scale it was built with.
        pad.ScaleY = .6f;
        pad.ScaleTo(1.2f, .4f).Ease(Ease.OutElastic);
    }
}
