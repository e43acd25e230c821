/*
 * Binds each timed effect to its start and finish times in the save through ref accessors, so the
 * times live in the save. OnUpdate passes the current save to every effect on each update.
 */
namespace Hopreel.Common.Core.State;

/// <summary>Effects that last for a limited time: infinite lives, infinite boosters and double collecting.</summary>
public sealed partial class GameController
{
    /// <summary>
    /// The order matters, because the properties below pick effects by fixed index.
    /// </summary>
    readonly TimedEffect[] timedEffects =
    [
        new(save => ref save.InfinityLivesStartTime, save => ref save.InfinityLivesFinishTime),
        .. Enumerable
            .Range(0, ProgressData.TimedBoosterCount)
            .Select(slot => new TimedEffect(save => ref save.InfinityTimedBoosterStartTime[slot], save => ref save.InfinityTimedBoosterFinishTime[slot])),
        .. Enumerable
            .Range(0, ProgressData.DoubleCollectCount)
            .Select(slot => new TimedEffect(save => ref save.InfinityDoubleCollectStartTime[slot], save => ref save.InfinityDoubleCollectFinishTime[slot])),
    ];

    internal TimedEffect InfiniteLives => timedEffects[0];
    public TimedEffect TimedFishFly => timedEffects[1];
    public TimedEffect TimedRainbow => timedEffects[2];
    public TimedEffect TimedStrippedBomb => timedEffects[3];
    public TimedEffect TimedSquareBomb => timedEffects[4];
    public TimedEffect TimedSplash => timedEffects[5];
    /// <summary>
    /// Follows lives and the booster slots: 1 + TimedBoosterCount is 6 only with five boosters, so
    /// another count shifts both double-collect indexes.
    /// </summary>
    public TimedEffect DoubleChip => timedEffects[6];
    public TimedEffect DoubleBonus => timedEffects[7];
}
