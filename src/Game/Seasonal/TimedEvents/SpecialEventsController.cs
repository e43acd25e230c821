using SEvent = Hopreel.Game.Seasonal.TimedEvents.EventData.SEvent;

namespace Hopreel.Game.Seasonal.TimedEvents;

/// <summary>
/// Runs the special events in the settings. An event is over when it ends, or when the player has got all its gifts. If the player has reached gifts but
/// not taken them, the event stays visible after its end until they do.
/// </summary>
public sealed class SpecialEventsController : SceneSingleton<SpecialEventsController>
{
    static EventData Data => StorageController.Part<EventData>();

    static int Now => GameServerTimer.GetServerTime();

    /// <summary>A running event whose window the player has not opened yet. Null if there is none.</summary>
    public static SpecialEventItem? UnseenEvent =>
        SpecialEventSettings.Current.items.Find(static item => IsEventRunning(item) && GetRecord(item) is { viewedStartCutscene: false });

    /// <summary>
    /// The player's progress in the event. Null if the event has not begun for the player, if they have got all its gifts, or if it has ended and no gift
    /// is waiting.
    /// </summary>
    public static SEvent? GetProgress(SpecialEventItem item) =>
        GetRecord(item) is { } record && (IsEventRunning(item) ? item.GetPart<RewardPart>()?.AreAllTaken(record) != true : GetNextGift(item) != null)
            ? record
            : null;

    /// <summary>The next gift that the player has reached, but not got yet. Null if there is none.</summary>
    public static RewardPart.RewardEventData? GetNextGift(SpecialEventItem item) =>
        GetRecord(item) is { } record ? item.GetPart<RewardPart>()?.GetNextGift(record) : null;

    public static bool IsEventRunning(SpecialEventItem item)
    {
        var (start, end) = item.GetLatestRun(Now);
        return Now >= start && (end == 0 || Now < end);
    }

    /// <summary>Seconds until the event ends. Null if the event has no end or is not running.</summary>
    public static int? SecondsLeft(SpecialEventItem item) => item.end != default && IsEventRunning(item) ? item.GetLatestRun(Now).End - Now : null;

    /// <summary>Whether the event is marked as new: the player has not opened its window yet, and no gift is waiting there.</summary>
    public static bool IsNew(SpecialEventItem item) => GetNextGift(item) == null && GetRecord(item) is { viewedStartCutscene: false };

    protected override void Init() =>
        GameController.Instance.LevelReached += _ =>
        {
            foreach (var item in SpecialEventSettings.Current.items)
                if (IsEventRunning(item) && GetRecord(item) is { } record)
                    Advance(item, record);
        };

    protected override void OnUpdate()
    {
        foreach (var item in SpecialEventSettings.Current.items)
        {
            if (!IsEventRunning(item))
                continue;
            if (GetRecord(item) is not { } record)
            {
                if (GameController.Instance.HighestLevel > item.aboveLevel)
                    Begin(item);
            }
            else if (DateTimeUtils.TryStartNewDay(ref record.day))
                Advance(item, record);
        }
    }

    static void Advance(SpecialEventItem item, SEvent record) => item.parts.ForEach(part => part.Advance(record));

    // Ignores the player's progress in an earlier run, because a repeated event begins anew.
    static SEvent? GetRecord(SpecialEventItem item) =>
        Data.GetEventSave(item.id) is { started: true } record && record.startDate == item.GetLatestRun(Now).Start ? record : null;

    static void Begin(SpecialEventItem item) =>
        StorageController.Instance.SaveAutomaticChange(() =>
        {
            // Gives the player the gifts that they reached in the last run, but did not take. These gifts arrive at the next start of the game.
            if (Data.GetEventSave(item.id) is { } before)
                while (item.GetPart<RewardPart>()?.GetNextGift(before) is { } gift)
                    gift.Give(before);
            var (start, end) = item.GetLatestRun(Now);
            var record = new SEvent
            {
                id = item.id,
                started = true,
                startDate = start,
                endDate = end,
                day = DateTimeUtils.GetCurrentLocalDate0HourTimeUtc(),
            };
            Data.events.RemoveAll(old => old.id == item.id);
            Data.events.Add(record);
            item.parts.ForEach(part => part.Start(record));
        });
}
