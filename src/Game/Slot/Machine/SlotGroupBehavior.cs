using Hopreel.Game.Slot.Rules;

namespace Hopreel.Game.Slot.Machine;

/// <summary>
/// A reel's motion: it backs up, runs, overshoots and settles on its stop. The strip runs over a drum like a tape, so
/// its place is a number of tiles and the strip may have any length.
/// </summary>
/// <param name="reelNum">Counted from 1.</param>
public sealed class SlotGroupBehavior(SlotMachineSettings settings, ReelData strip, int reelNum, Component owner)
{
    /// <summary>Tiles around the drum, and the angle from one to the next.</summary>
    public const int slotTilesCount = 30, anglePerTileDeg = 360 / slotTilesCount;

    const int Open = -1;

    Tween? phase;
    Action? rotCallBack;

    public ReelData Strip => strip;

    /// <summary>The strip's place in the lowest row, in tiles; it grows as the reel runs forward.</summary>
    public float Position { get; private set; }

    /// <summary>The stop that it rests on, or left.</summary>
    public int CurrOrderPosition { get; private set; }

    /// <summary>The stop that it turns to; −1 while that is open.</summary>
    public int NextOrderPosition { get; private set; }

    /// <summary>Turns to a stop, or on and on when that is −1, and calls back once at rest.</summary>
    /// <param name="extraTime">Seconds that it runs longer, at the same speed.</param>
    public void NextRotateCylinderEase(int nextOrderPosition, float extraTime, Action rotCallBack)
    {
        CancelRotation();
        NextOrderPosition = nextOrderPosition;
        this.rotCallBack = rotCallBack;
        Turn(-BackUp, settings.inRotTime, Ease.InOutSine, () =>
        {
            if (NextOrderPosition == Open) RecurRotation();
            else RunToStop(BackUp, extraTime);
        });
    }

    /// <summary>Tells a reel that turns on and on where to stop. It takes the first word only.</summary>
    public void SetNextOrder(int stop)
    {
        if (NextOrderPosition == Open) NextOrderPosition = stop;
    }

    /// <summary>Stands at a stop at once. Whoever waits for it is not called.</summary>
    public void StandAt(int stop)
    {
        CancelRotation();
        Position = CurrOrderPosition = NextOrderPosition = stop;
    }

    void CancelRotation()
    {
        phase?.Kill();
        rotCallBack = null;
    }

    float RunTime => Math.Max(settings.mainRotateTime, .1f);

    float BackUp => Math.Clamp(settings.inRotAngle, 0, 10) / anglePerTileDeg;

    float Overshoot => Math.Clamp(settings.outRotAngle, 0, 10) / anglePerTileDeg;

    // Whole rounds of the strip until there is a stop to run to.
    void RecurRotation() => Turn(strip.Length * settings.spinSpeedMultiplier, RunTime, Ease.Linear, () =>
    {
        if (NextOrderPosition == Open) RecurRotation();
        else RunToStop(BackUp, 0);
    });

    void RunToStop(float backedUp, float extraTime)
    {
        // From a stop to itself is a whole round.
        int way = strip.Wrap(NextOrderPosition - CurrOrderPosition - 1) + 1;
        int rounds = settings.spinSpeedMultiplier + (int)MathF.Round(settings.spinSpeedMultiplier * extraTime / RunTime);
        float time = RunTime * (1 + App.Random.Range(0, Math.Clamp(settings.mainRotateTimeRandomize, 0, 20) / 100f))
            + settings.addRotateTime.ElementAtOrDefault(reelNum - 1) + extraTime;
        // It slows down past its stop and falls back into it.
        Turn(backedUp + way + strip.Length * rounds + Overshoot, time, Ease.OutSine,
            () => Turn(-Overshoot, reelNum == 3 ? settings.outRotTimeReel3 : settings.outRotTime, Ease.InQuad, Rest));
    }

    void Rest()
    {
        Position = CurrOrderPosition = NextOrderPosition;
        AudioManager.Instance?.PlayUISound(reelNum == 3 ? "reel_stop_end" : "reel_stop");
        Events.RaiseOnce(ref rotCallBack);
    }

    void Turn(float tiles, float seconds, Ease ease, Action then)
    {
        float from = Position;
        phase = Tweens.Value(0, tiles, seconds, turned => Position = from + turned, owner).Ease(ease).OnComplete(then);
    }
}
