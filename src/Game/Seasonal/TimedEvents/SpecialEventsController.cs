using SEvent = Hopreel.Game.Seasonal.TimedEvents.EventData.SEvent;

namespace Hopreel.Game.Seasonal.TimedEvents;

/// <summary>
/// Runs the special events in the settings. An event lasts until its end, or until the player has all its gifts. After its end it stays until the
/// player has taken the gifts already reached.
/// </summary>
public sealed class SpecialEventsController : SceneSingleton<SpecialEventsController>
{
    static EventData Data => StorageController.Part<EventData>();

    static int Now => GameServerTimer.GetServerTime();

    /// <summary>An event that has begun, but that the player has not looked at yet. Null if there is none.</summary>
    public static SpecialEventItem? Unseen => SpecialEventSettings.Current.items.Find(static item => IsOn(item) && RecordOf(item) is { viewedStartCutscene: false });

    /// <summary>The player's progress in the event. Null if the event is not running for the player, or if they have got all its gifts.</summary>
    public static SEvent? RunOf(SpecialEventItem item) =>
        RecordOf(item) is { } record && (IsOn(item) ? item.GetPart<RewardPart>()?.IsTaken(record) != true : GiftOf(item) != null) ? record : null;

    /// <summary>The next gift that the player has reached, but not got yet. Null if there is none.</summary>
    public static RewardPart.RewardEventData? GiftOf(SpecialEventItem item) => RecordOf(item) is { } record ? item.GetPart<RewardPart>()?.NextOf(record) : null;

    /// <summary>Seconds until the event ends. Null if it has no end, or if it has ended and only its gifts are waiting.</summary>
    public static int? SecondsLeft(SpecialEventItem item) => item.end != default && IsOn(item) ? item.RunAt(Now).End - Now : null;

    /// <summary>Whether the player has not looked at the event yet and no gift is waiting there.</summary>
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

    // Ignores the progress in an earlier run: an event that is repeated begins anew.
    static SEvent? RecordOf(SpecialEventItem item) => Data.GetEventSave(item.id) is { started: true } record && record.startDate == item.RunAt(Now).Start ? record : null;

    static void Begin(SpecialEventItem item) => StorageController.Instance!.SaveUnplayed(() =>
    {
        // Gifts that the player reached in the last run, but did not take, arrive at the next start of the game.
        if (Data.GetEventSave(item.id) is { } before)
            while (item.GetPart<RewardPart>()?.NextOf(before) is { } gift) gift.Give(before);
        var (start, end) = item.RunAt(Now);
        var record = new SEvent { id = item.id, started = true, startDate = start, endDate = end };
        Data.events.RemoveAll(old => old.id == item.id);
        Data.events.Add(record);
        item.parts.ForEach(part => part.Start(record));
    });
}
