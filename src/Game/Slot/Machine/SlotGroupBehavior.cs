using Hopreel.Game.Slot.Rules;

namespace Hopreel.Game.Slot.Machine;

/// <summary>
/// The motion of a reel. The reel moves back a little, speeds up and turns until it is given a stop. It overshoots this stop a little
/// and settles. The strip runs over a drum like a belt. Positions are therefore measured in tiles, and the strip may have any length.
/// </summary>
public sealed class SlotGroupBehavior(SlotMachineSettings settings, ReelData strip, Component owner)
{
    /// <summary>Number of tiles around the drum.</summary>
    public const int slotTilesCount = 30;

    /// <summary>Angle between two tiles on the drum, in degrees.</summary>
    public const int anglePerTileDeg = 360 / slotTilesCount;

    /// <summary>Seconds in which the reel speeds up.</summary>
    const float SpeedUpTime = .15f;

    /// <summary>Seconds in which the reel brakes.</summary>
    const float BrakingTime = .2f;

    /// <summary>The speed at which the reel reaches its stop, as a share of full speed.</summary>
    const float LandingSpeed = .45f;

    /// <summary>A reel that approaches its stop slowly comes to a halt this far before the stop, in tiles.</summary>
    const float HaltDistance = .5f;

    /// <summary>Seconds in which a reel that approached its stop slowly drops from the halt into the stop.</summary>
    const float DropTime = .14f;

    static readonly Ease braking = new(time => time * (2 - (1 - LandingSpeed) * time) / (1 + LandingSpeed));

    Tween? phase;

    /// <summary>Raised when the reel has reached its stop. It still swings a little after that.</summary>
    public event Action? Landed;

    public ReelData Strip => strip;

    /// <summary>The position of the strip in the lowest row, in tiles. It increases while the reel turns forward.</summary>
    public float Position { get; private set; }

    /// <summary>The stop where the reel stands, or stood before it began to turn.</summary>
    public int CurrOrderPosition { get; private set; }

    /// <summary>True from the start until the reel reaches its stop.</summary>
    public bool IsTurning { get; private set; }

    /// <summary>Full speed in tiles per second.</summary>
    float Speed => strip.Length * settings.spinSpeedMultiplier / Math.Max(settings.mainRotateTime, .1f);

    float PullBackDistance => Math.Clamp(settings.inRotAngle, 0, 10) / anglePerTileDeg;

    float Overshoot => Math.Clamp(settings.outRotAngle, 0, 10) / anglePerTileDeg;

    /// <summary>Starts the reel. It turns until it is told where to stop.</summary>
    public void RecurRotation(float delay)
    {
        IsTurning = true;
        Turn(-PullBackDistance, settings.inRotTime, Ease.OutSine)
            .Delay(delay)
            .OnComplete(() =>
                Turn(Speed * SpeedUpTime / 2, SpeedUpTime, Ease.InQuad).OnComplete(() => Turn(strip.Length, strip.Length / Speed, Ease.Linear).Loop())
            );
    }

    /// <summary>Stops the reel. Its position jumps to just before the stop, which is not visible at full speed.</summary>
    public void SetNextOrder(int stop)
    {
        float distance = Speed * BrakingTime * (1 + LandingSpeed) / 2;
        Position = stop - distance;
        TurnTo(stop);
    }

    /// <summary>Turns from the current position to a stop and brakes there.</summary>
    public void TurnTo(int stop) => Turn(stop - Position, BrakingTime, braking).OnComplete(() => Land(stop));

    /// <summary>
    /// Stops the reel slowly, for suspense: it runs down for this many seconds, almost stands still just before its stop, and then drops into it.
    /// </summary>
    public void StopSlowlyAt(int stop, float seconds)
    {
        float distance = Speed * seconds / 2;
        Position = stop - HaltDistance - distance;
        Turn(distance, seconds, Ease.OutQuad).OnComplete(() => Turn(HaltDistance, DropTime, Ease.InQuad).OnComplete(() => Land(stop)));
    }

    /// <summary>Puts the reel at a stop at once, without motion and without raising <see cref="Landed"/>.</summary>
    public void JumpTo(int stop)
    {
        phase?.Kill();
        Position = CurrOrderPosition = stop;
        IsTurning = false;
    }

    void Land(int stop)
    {
        JumpTo(stop);
        Landed.Raise();
        Turn(Overshoot, settings.outRotTime / 3, Ease.OutQuad)
            .OnComplete(() => Turn(-Overshoot, settings.outRotTime * 2 / 3, Ease.OutBack).OnComplete(() => JumpTo(stop)));
    }

    Tween Turn(float tiles, float seconds, Ease ease)
    {
        phase?.Kill();
        float from = Position;
        return phase = Tweens.Value(0, tiles, seconds, turned => Position = from + turned, owner).Ease(ease);
    }
}
