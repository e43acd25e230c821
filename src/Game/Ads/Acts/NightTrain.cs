/*
 * Moves train and rabbit separately until the rabbit lands on the empty seat in the third wagon
 * and becomes its child, after which moving the train carries both. The waits in Play keep the
 * steps in order, since the tweens do not block.
 */
using Hopreel.Common.Ui.Map;

namespace Hopreel.Game.Ads.Acts;

/// <summary>The night train leaves without a rabbit, which runs after it. The train stops and takes the rabbit along.</summary>
sealed class NightTrain : Act
{
    const float RailY = -480,
        SeatY = 110,
        Away = 2900,
        Stop = 1450;

    readonly Train train = new()
    {
        X = -700,
        Y = RailY,
        Scale = 1.25f,
    };
    readonly SceneObject seat = new("Seat") { Y = SeatY };
    readonly RabbitInHat rabbit = new()
    {
        X = -900,
        Y = RailY - 190,
        Scale = .9f,
    };

    public NightTrain()
        : base(new Fairground(Fairground.Landscape))
    {
        train.AddWagon(new Skeleton("bear", "idle") { Y = SeatY, Scale = .62f });
        train.AddWagon(new Image("world/balloons") { Y = SeatY, Pivot = new(.5f, 0) });
        train.AddWagon(seat);
        Add(new Image("acts/track") { Y = RailY - 6 }, train, rabbit);
        rabbit.StartIdling();
    }

    protected override IEnumerator<Wait> Play()
    {
        Sound("train");
        train.MoveXTo(Away, 3).Ease(Ease.InQuad);
        yield return Wait.Seconds(1);
        for (int i = 0; i < 4; i++)
        {
            rabbit.PlayOnce("hatjump1");
            // Delay and move fill the wait of .6 seconds, so rabbit.X is final when the next hop
            // reads it. Four hops lead from -900 to 140.
            rabbit.MoveXTo(rabbit.X + 260, .45f).Delay(.15f).Ease(Ease.Linear);
            yield return Wait.Seconds(.6f);
        }
        yield return Wait.Seconds(.5f);

        Sound("train");
        // Stop is less than Away, so the train comes back from the right.
        train.MoveXTo(Stop, 1).Ease(Ease.OutCubic);
        yield return Wait.Seconds(1.1f);
        rabbit.PlayOnce("hatjump3");
        Sound("rabbitJump");
        // The target is read once, so the train must already stand still.
        rabbit.WorldMoveTo(seat.WorldPosition + new Vector2(0, 3), .35f);
        yield return Wait.Seconds(.35f);
        rabbit.SetParent(seat, keepWorldPosition: true);
        rabbit.MoveTo(0, 0, .25f).Ease(Ease.InQuad);
        yield return Wait.Seconds(.4f);
        Applaud();
        // The waits add up to 5.75 seconds, and with these 2.2 the act stays just below the limit
        // of eight.
        train.MoveXTo(Away, 2.2f).Ease(Ease.InQuad);
    }
}
