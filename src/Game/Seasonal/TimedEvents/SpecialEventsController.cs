using SEvent = Hopreel.Game.Seasonal.TimedEvents.EventData.SEvent;

namespace Hopreel.Game.Seasonal.TimedEvents;

/// <summary>Runs the special events that the settings name: each from its start to its end or its last gift, and on until those that were reached are taken.</summary>
public sealed class SpecialEventsController : SceneSingleton<SpecialEventsController>
{
    static EventData Data => StorageController.Part<EventData>();

    static int Now => GameServerTimer.GetServerTime();

    /// <summary>One that has begun, and that the player has not looked at; null when there is none.</summary>
    public static SpecialEventItem? Unseen => SpecialEventSettings.Current.items.Find(static item => IsOn(item) && RecordOf(item) is { viewedStartCutscene: false });

    /// <summary>How far the player is in it; null while it does not run for him, and once he has all its gifts.</summary>
    public static SEvent? RunOf(SpecialEventItem item) =>
        RecordOf(item) is { } record && (IsOn(item) ? item.GetPart<RewardPart>()?.IsTaken(record) != true : GiftOf(item) != null) ? record : null;

    /// <summary>The next gift that he has reached and not got; null when there is none.</summary>
    public static RewardPart.RewardEventData? GiftOf(SpecialEventItem item) => RecordOf(item) is { } record ? item.GetPart<RewardPart>()?.NextOf(record) : null;

    /// <summary>Null for one that stays, and while gifts wait behind its end.</summary>
    public static int? SecondsLeft(SpecialEventItem item) => item.end != default && IsOn(item) ? item.RunAt(Now).End - Now : null;

    /// <summary>The player has not seen yet that it has begun, and no gift calls him there.</summary>
    public static bool IsNew(SpecialEventItem item) => GiftOf(item) == null && RecordOf(item) is { viewedStartCutscene: false };

    protected override void Init() => GameController.Instance!.LevelReached += _ =>
    {
        foreach (var item in SpecialEventSettings.Current.items)
            if (IsOn(item) && RecordOf(item) is { } record) item.parts.ForEach(part => part.ReachLevel(record));
    };

    protected override void OnUpdate()
    {
        foreach (var item in SpecialEventSettings.Current.items)
            if (IsOn(item) && RecordOf(item) == null && GameController.Instance!.HighestLevel > item.aboveLevel) Begin(item);
    }

    static bool IsOn(SpecialEventItem item) => item.RunAt(Now) is var (start, end) && Now >= start && (end == 0 || Now < end);

    // The same event may come again, and begins anew then.
    static SEvent? RecordOf(SpecialEventItem item) => Data.GetEventSave(item.id) is { started: true } record && record.startDate == item.RunAt(Now).Start ? record : null;

    static void Begin(SpecialEventItem item) => StorageController.Instance!.SaveUnplayed(() =>
    {
        // What he has reached and not taken when it was there before comes with the next start.
        if (Data.GetEventSave(item.id) is { } before)
            while (item.GetPart<RewardPart>()?.NextOf(before) is { } gift) gift.Give(before);
        var (start, end) = item.RunAt(Now);
        var record = new SEvent { id = item.id, started = true, startDate = start, endDate = end };
        Data.events.RemoveAll(old => old.id == item.id);
        Data.events.Add(record);
        item.parts.ForEach(part => part.Start(record));
    });
}
