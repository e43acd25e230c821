/*
 * Plays a timed script in which tweens run on by themselves while the waits in Play set the
 * rhythm. GiveBalloon pushes each balloon on a stack and Burst pops it, so the last one given
 * bursts first and an empty stack ends the bursting. Bear, balloons and bird are children of
 * flight, so their positions are relative to it and they rise and fall together.
 */
using Hopreel.Common.Ui.Map;

namespace Hopreel.Game.Ads.Acts;

/// <summary>A bear gets more and more balloons until they carry him up. A bird that is looking for a place to sit bursts them.</summary>
sealed class FlyingBear : Act
{
    const float PawX = 124,
        PawY = 84,
        FezY = 372,
        Lean = 14;

    /// <summary>The bear's height above the floor after each balloon.</summary>
    static readonly float[] heights = [0, 0, 40, 130, 300, 520];

    static readonly string[] colours = ["gold", "teal", "red"];

    readonly Skeleton bear = new("bear");

    /// <summary>Contains the bear and his balloons, so that they move together.</summary>
    readonly SceneObject flight = new()
    {
        X = -70,
        Y = Floor,
        Scale = 1.9f,
    };
    readonly Stack<Image> balloons = [];

    public FlyingBear()
    {
        bear.Player.Skin = "artist";
        bear.Player.Play("idle", loop: true);
        flight.Add(bear);
        Add(flight);
    }

    protected override IEnumerator<Wait> Play()
    {
        yield return Wait.Seconds(.5f);
        foreach (float height in heights)
        {
            GiveBalloon(height);
            yield return Wait.Seconds(.48f);
        }
        bear.Player.Play("wave");
        bear.Player.Queue("idle", loop: true);

        var bird = flight.Add(
            new SceneObject
            {
                X = 500,
                Y = 560,
                Scale = .7f,
                Children = [new Bird { ScaleX = -1 }],
            }
        );
        bird.MoveTo(250, 430, 1);
        yield return Wait.Seconds(1);
        Sound("chirp");
        while (balloons.Count > 0)
        {
            Burst();
            // Burst has already popped a balloon, so the bird's X goes from 5 * 45 = 225 after the
            // first burst to 0 after the last.
            bird.MoveTo(balloons.Count * 45, 450, .25f);
            flight.MoveYTo(flight.Y - 25, .25f);
            yield return Wait.Seconds(.25f);
        }
        // A pause, as if the bear noticed only now that the balloons are gone.
        yield return Wait.Seconds(.5f);
        flight.MoveYTo(Floor, .35f).Ease(Ease.InQuad);
        // Lasts as long as the fall, so that the dust, the sound and the squashing come at the
        // landing.
        yield return Wait.Seconds(.35f);
        bear.Player.Skin = "artist";
        Add(Sparkle.Dust(300)).Y = Floor;
        Sound("woodenSpoonHit");
        flight.ScaleTo(2.05f, 1.6f, .08f).OnComplete(() => flight.ScaleTo(1.9f, .5f).Ease(Ease.OutElastic));
        bird.MoveTo(8, FezY, .5f);
        yield return Wait.Seconds(.5f);
        Sound("chirp");
        Applaud();
    }

    void GiveBalloon(float height)
    {
        // The count is read before the push: the first balloon is gold with rotation (3 - 0) * 14
        // = 42, the sixth is red with (3 - 5) * 14 = -28.
        var balloon = new Image($"world/balloon-{colours[balloons.Count % colours.Length]}")
        {
            Pivot = new(.5f, 0),
            X = PawX,
            Y = -400,
            Scale = 1.45f,
            Rotation = (heights.Length / 2f - balloons.Count) * Lean,
        };
        // Index 0 draws the balloon behind the bear and the earlier balloons.
        flight.Insert(0, balloon);
        balloons.Push(balloon);
        balloon.MoveTo(PawX, PawY, .4f);
        flight.MoveYTo(Floor + height, .5f).Ease(Ease.InOutSine);
        if (height > 0)
            bear.Player.Skin = "flyer";
        Sound("balloons");
    }

    void Burst()
    {
        var balloon = balloons.Pop();
        // Added to the act and not to flight, so that the confetti does not move with the bear.
        // The position is read while the balloon still exists.
        Add(Sparkle.Confetti(24)).WorldPosition = balloon.WorldPosition + new Vector2(0, 3.5f);
        balloon.Destroy();
        Sound("balloonBurst");
    }
}
