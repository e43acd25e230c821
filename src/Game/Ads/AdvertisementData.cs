namespace Hopreel.Game.Ads;

/// <summary>When an ad of each placement was last shown, and how many were on that day.</summary>
public sealed class AdvertisementData : BaseData
{
    public List<SAdvertisement> advertisements = [];

    /// <summary>On which the banner flew last.</summary>
    public int bannerDay;

    public SAdvertisement Of(PlayType placement)
    {
        // Asked in every frame, so without a search that takes memory.
        foreach (var known in advertisements)
            if (known.playType == placement) return known;
        advertisements.Add(new() { playType = placement });
        return advertisements[^1];
    }

    public sealed class SAdvertisement : SavedRecord
    {
        public PlayType playType;
        public int time;

        /// <summary>The day on the player's own calendar, and how many there were on it and ever.</summary>
        public int day, count, ever;

        public int Today => DateTimeUtils.MoveOn(ref day) ? count = 0 : count;

        /// <summary>One more was shown. Says how many there were on this day.</summary>
        public int Count()
        {
            (time, count, ever) = (DateTimeUtils.GetCurrentTime(), Today + 1, ever + 1);
            return count;
        }
    }
}
