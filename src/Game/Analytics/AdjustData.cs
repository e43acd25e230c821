namespace Hopreel.Game.Analytics;

/// <summary>The milestone tracker's counters, and which milestones were reported.</summary>
public sealed class AdjustData : BaseData
{
    public List<string> events = [];
    public AdjustStats adjustStats = new() { firstEntryTime = DateTimeUtils.GetCurrentTime() };

    public struct AdjustStats
    {
        public bool isRegistrated;
        public int firstEntryTime;
    }
}
