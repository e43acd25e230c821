namespace Hopreel.Game.Ads;

/// <summary>
/// Part of the save: for each placement in the game, how many acts (short shows in place of ads) the player was offered and has seen, and when they saw the
/// last one.
/// </summary>
public sealed class AdvertisementData : BaseData
{
    public List<SAdvertisement> advertisements = [];

    /// <summary>The player's local date on which the banner was last shown, as the Unix time of 00:00 UTC on that date.</summary>
    public int bannerDay;

    public SAdvertisement Of(PlayType placement)
    {
        // Called every frame, so it must not allocate.
        foreach (var known in advertisements)
            if (known.playType == placement)
                return known;
        advertisements.Add(new() { playType = placement });
        return advertisements[^1];
    }

    /// <param name="isInterlude">True counts the acts that have started by themselves, false those that the player has asked for.</param>
    public int CountToday(bool isInterlude) =>
        advertisements.Where(act => act.IsInterlude == isInterlude && DateTimeUtils.IsToday(act.day)).Sum(act => act.count);

    public sealed class SAdvertisement : SavedRecord
    {
        public PlayType playType;
        public int time;

        /// <summary>The player's local date that <see cref="count"/> belongs to, as the Unix time of 00:00 UTC on that date.</summary>
        public int day;

        /// <summary>How many acts were shown on <see cref="day"/>.</summary>
        public int count;

        /// <summary>How many acts were ever shown in this placement.</summary>
        public int ever;

        /// <summary>How often an act was offered in this placement: how often its button appeared or became available.</summary>
        public int offered;

        public bool IsInterlude => playType is PlayType.ILOutOfMove or PlayType.ILLevelQuit or PlayType.ILLevelComplete or PlayType.ILBackGame;

        public int Today => DateTimeUtils.TryStartNewDay(ref day) ? count = 0 : count;

        /// <summary>Counts one more act, and returns how many were shown today.</summary>
        public int Count()
        {
            (time, count, ever) = (DateTimeUtils.GetCurrentTime(), Today + 1, ever + 1);
            return count;
        }
    }
}
