using Hopreel.Game.Slot.Rules;

namespace Hopreel.Game.Slot.Machine;

/// <summary>
/// A reel's motion: it backs up and runs until it is told its stop. There it lands with a knock, swings past it and settles.
/// The strip runs over a drum like a tape, so its place is a number of tiles and the strip may have any length.
/// </summary>
public sealed class SlotGroupBehavior(SlotMachineSettings settings, ReelData strip, Component owner)
{
    /// <summary>Tiles around the drum, and the angle from one to the next.</summary>
    public const int slotTilesCount = 30, anglePerTileDeg = 360 / slotTilesCount;

    /// <summary>Seconds to its full speed, those from there to its stop, and the share of that speed with which it lands.</summary>
    const float GatheringTime = .15f, BrakingTime = .2f, LandingSpeed = .45f;

    /// <summary>A reel that creeps leans so many tiles before its stop, and falls into it in so many seconds.</summary>
    const float Lean = .5f, FallingTime = .14f;

    static readonly Ease braking = new(time => time * (2 - (1 - LandingSpeed) * time) / (1 + LandingSpeed));

    Tween? phase;

    /// <summary>It has met its stop. It still swings a little.</summary>
    public event Action? Landed;

    public ReelData Strip => strip;

    /// <summary>The strip's place in the lowest row, in tiles; it grows as the reel runs forward.</summary>
    public float Position { get; private set; }

    /// <summary>The stop that it rests on, or left.</summary>
    public int CurrOrderPosition { get; private set; }

    /// <summary>From its start until it lands.</summary>
    public bool IsTurning { get; private set; }

    /// <summary>Tiles a second.</summary>
    float Speed => strip.Length * settings.spinSpeedMultiplier / Math.Max(settings.mainRotateTime, .1f);

    float BackUp => Math.Clamp(settings.inRotAngle, 0, 10) / anglePerTileDeg;

    float Overshoot => Math.Clamp(settings.outRotAngle, 0, 10) / anglePerTileDeg;

    /// <summary>Turns on and on, until it is told where to stop.</summary>
    public void RecurRotation(float delay)
    {
        IsTurning = true;
        Turn(-BackUp, settings.inRotTime, Ease.OutSine).Delay(delay).OnComplete(() =>
            Turn(Speed * GatheringTime / 2, GatheringTime, Ease.InQuad).OnComplete(() => Turn(strip.Length, strip.Length / Speed, Ease.Linear).Loop()));
    }

    /// <summary>Stops it. At full speed nobody sees that the strip goes on from just before the stop.</summary>
    public void SetNextOrder(int stop)
    {
        float way = Speed * BrakingTime * (1 + LandingSpeed) / 2;
        Position = stop - way;
        RunTo(stop);
    }

    /// <summary>Runs what is left of its way to a stop.</summary>
    public void RunTo(int stop) => Turn(stop - Position, BrakingTime, braking).OnComplete(() => Land(stop));

    /// <summary>Stops it in so many seconds: it runs out, leans over its stop as if it could not decide, and falls.</summary>
    public void CreepTo(int stop, float seconds)
    {
        float way = Speed * seconds / 2;
        Position = stop - Lean - way;
        Turn(way, seconds, Ease.OutQuad).OnComplete(() => Turn(Lean, FallingTime, Ease.InQuad).OnComplete(() => Land(stop)));
    }

    /// <summary>Stands at a stop at once, without a word.</summary>
    public void StandAt(int stop)
    {
        phase?.Kill();
        Position = CurrOrderPosition = stop;
        IsTurning = false;
    }

    void Land(int stop)
    {
        StandAt(stop);
        Landed.Raise();
        Turn(Overshoot, settings.outRotTime / 3, Ease.OutQuad).OnComplete(() =>
            Turn(-Overshoot, settings.outRotTime * 2 / 3, Ease.OutBack).OnComplete(() => StandAt(stop)));
    }

    Tween Turn(float tiles, float seconds, Ease ease)
    {
        phase?.Kill();
        float from = Position;
        return phase = Tweens.Value(0, tiles, seconds, turned => Position = from + turned, owner).Ease(ease);
    }
}
