using Hopreel.Common.Gifts;
using SEvent = Hopreel.Game.Seasonal.TimedEvents.EventData.SEvent;

namespace Hopreel.Game.Seasonal.TimedEvents;

/// <summary>The gifts that the player gets on the way to the event's goal.</summary>
public sealed class RewardPart : EventPart
{
    const float GiftSide = 140,
        TickSide = 74,
        TakenOpacity = .5f;

    /// <summary>The event's gifts, in ascending order of <see cref="RewardEventData.level"/>.</summary>
    public List<RewardEventData> rewards = [];

    /// <summary>The next gift that the player has reached, but not got yet. Null if there is none.</summary>
    public RewardEventData? GetNextGift(SEvent record) => rewards.Find(reward => reward.level <= record.progress && !record.rewards.Contains(reward.level));

    /// <summary>Whether the player has got all gifts.</summary>
    public bool AreAllTaken(SEvent record) => rewards.TrueForAll(reward => record.rewards.Contains(reward.level));

    public override SceneObject CreateView(SEvent record) =>
        new Row(20) { Children = [.. rewards.Select(reward => CreateView(reward, record.rewards.Contains(reward.level)))] };

    static SceneObject CreateView(RewardEventData reward, bool isTaken)
    {
        var gift = new PackIcon(reward.pack, GiftSide) { Opacity = isTaken ? TakenOpacity : 1 };
        return new Column(6)
        {
            Children = [gift, isTaken ? new KitIcon("icons/tick", TickSide) : new Label($"{reward.level}", Styles.Gold) { Height = TickSide }],
        };
    }

    public sealed class RewardEventData
    {
        /// <summary>How much progress in the event the gift needs.</summary>
        public int level = 1;

        public GiftPack pack = new();

        /// <summary>Gives the player the gift, as pending rewards.</summary>
        public List<PendingReward> Give(SEvent record)
        {
            record.rewards.Add(level);
            return pack.RecordAsPending("TimedEvent");
        }
    }
}
