/*
 * Moves one object, pull, up and down through the rim of the hat, with the glove and its finds as
 * children. Play scripts these trips with Reach and waits for each to end, while OnUpdate switches
 * off the children that are too deep in the hat. The trick depends on the drawing order rabbit,
 * pull, front, in which the front covers what is just below the rim.
 */
using Hopreel.Common.Ui.Map;
using SkiaSharp;

namespace Hopreel.Game.Ads.Acts;

/// <summary>A magician's glove pulls things out of a hat. Then a rabbit in the hat pulls back and keeps the glove.</summary>
sealed class HatTrick : Act
{
    const int Kerchiefs = 14;
    /// <summary>
    /// Rim follows from the scale of the hat: -700 + 150 * 2.1 = -385.
    /// </summary>
    const float Large = 2.1f,
        Rim = Floor + 150 * Large,
        Ceiling = 1150,
        KerchiefGap = 98;

    static readonly SKColor[] colours = [new(0xff, 0xd0, 0x2e), new(0xff, 0x6b, 0x62), new(0x4f, 0xd8, 0xd0), new(0xb0, 0x7a, 0xff)];

    readonly RabbitInHat rabbit = new() { Y = Floor, Scale = Large };
    readonly Image front = new("characters/rabbit/hat-front")
    {
        Y = Floor,
        Pivot = new(.5f, .03f),
        Scale = Large,
    };

    /// <summary>The glove and everything that it pulls, drawn between the back and the front of the hat.</summary>
    readonly SceneObject pull = new() { Y = Ceiling };

    public HatTrick()
    {
        rabbit.Player.Play("hidden", loop: true);
        pull.Add(
            new Image("characters/hand/hand")
            {
                Rotation = 160,
                Scale = 1.6f,
                Y = 110,
            }
        );
        Add(rabbit, pull, front);
    }

    protected override IEnumerator<Wait> Play()
    {
        yield return Wait.Seconds(.3f);
        yield return Wait.For(Reach(Rim - 60, .4f));
        var bird = pull.Add(new Bird { Scale = 1.6f, Y = -70 });
        yield return Wait.For(Reach(Rim + 420, .3f));
        Sound("chirp");
        // The flight takes a second but the wait only .4, so the glove goes back down while the
        // bird, still a child of pull, flies on.
        bird.MoveTo(900, 700, 1);
        yield return Wait.Seconds(.4f);

        yield return Wait.For(Reach(Rim - 60, .3f));
        // The kerchiefs hang from Y -40 down to -40 - 13 * 98 = -1314, so each tug brings more of
        // them out.
        for (int i = 0; i < Kerchiefs; i++)
            pull.Add(
                new Image("acts/kerchief")
                {
                    Y = -40 - i * KerchiefGap,
                    Rotation = i % 2 * 24 - 12,
                    Tint = colours[i % colours.Length],
                }
            );
        for (int tug = 1; tug <= 3; tug++)
        {
            Sound("spoonSwing");
            yield return Wait.For(Reach(Rim + tug * 290, .35f));
            yield return Wait.Seconds(.12f);
        }
        // The rabbit pulls at the other end.
        pull.Shake(16, .7f);
        front.Shake(10, .7f);
        Sound("spoonKnock");
        // Outlasts both shakes of .7 seconds, so that the pull downwards starts from rest.
        yield return Wait.Seconds(.8f);
        Sound("balloonBurst");
        yield return Wait.For(Reach(Rim - 400, .3f));
        // Switches off the parent, because OnUpdate sets Active on the children again.
        pull.Active = false;
        Add(Sparkle.SmokePuff()).Y = Rim;
        yield return Wait.Seconds(.6f);
        // The front would otherwise cover part of the jumping rabbit.
        front.Active = false;
        rabbit.PlayOnce("hatjump2");
        Sound("rabbitClick");
        yield return Wait.Seconds(.7f);
        // The rabbit shows the glove that it has won.
        var prize = new Image("characters/hand/hand")
        {
            X = 230,
            Y = Rim - 330,
            Scale = 1.5f,
            Rotation = -25,
        };
        // Takes the rabbit's place in the order, so that the glove rises behind it.
        Insert(rabbit.SiblingIndex, prize);
        prize.MoveYTo(Rim + 170, .35f).Ease(Ease.OutBack);
        prize.RotateTo(15, .3f).Ease(Ease.InOutSine).Loop(7, backAndForth: true);
        Applaud();
    }

    // Hides what is still inside the hat.
    protected override void OnUpdate()
    {
        // After the first tug pull.Y is Rim + 290, so the fifth kerchief, at Rim - 142, shows and
        // the sixth, at Rim - 240, does not.
        foreach (var thing in pull.Children)
            thing.Active = pull.Y + thing.Y > Rim - 150;
    }

    Tween Reach(float y, float seconds) => pull.MoveYTo(y, seconds).Ease(Ease.InOutSine);
}
