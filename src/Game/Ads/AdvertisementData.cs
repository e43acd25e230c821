namespace Hopreel.Game.Ads;

/// <summary>Part of the save: when the last act of each placement was shown, and how many were shown that day and in total.</summary>
public sealed class AdvertisementData : BaseData
{
    public List<SAdvertisement> advertisements = [];

    /// <summary>The day on which the banner was last shown: local midnight in seconds since 1970.</summary>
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

    public sealed class SAdvertisement : SavedRecord
    {
        public PlayType playType;
        public int time;

        /// <summary>The day of the last act (local midnight in seconds since 1970), the number of acts on that day, and the number of all acts.</summary>
        public int day,
            count,
            ever;

        public int Today => DateTimeUtils.TryStartNewDay(ref day) ? count = 0 : count;

        /// <summary>Counts one more act, and returns how many were shown today.</summary>
        public int Count()
        {
            (time, count, ever) = (DateTimeUtils.GetCurrentTime(), Today + 1, ever + 1);
            return count;
        }
    }
}
