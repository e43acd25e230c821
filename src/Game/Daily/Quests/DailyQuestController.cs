using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Slot.Statistics;

namespace Hopreel.Game.Daily.Quests;

/// <summary>
/// Runs the quests: one for working days and one for the weekend, each with several steps. The slot machine counts
/// the symbols that a quest collects. They are added to the quest when the player sees them arrive on the map.
/// </summary>
public sealed class DailyQuestController : SceneSingleton<DailyQuestController>
{
    readonly DailyQuestPresets presets = AssetBundlesLoader.Instance.GetSettingsAsset<DailyQuestPresets>("DailyQuestPresets") ?? new();

    readonly SymbolCounter counter;

    bool wasOpen;

    public DailyQuestController() =>
        counter = new(() => Preset.collects, () => ref Data.collected)
        {
            IsOn = () => IsOpen && !IsComplete,
            Icon = () => Preset.icon,
            TipKey = () => SlotMachines.GetCountingTextKey($"{Preset.title}.Text"),
            TakenCount = () => ShownCount,
            Goal = () => Step.goal,
        };

    /// <summary>Raised when another quest has begun, or when quests have been unlocked or locked for the player.</summary>
    public event Action? QuestBegan;

    /// <summary>The steps of the current quest, and the symbol that it collects.</summary>
    public DailyQuestPreset Preset => IsWeekend ? presets.weekend : presets.weekday;

    /// <summary>The current step, from 0.</summary>
    public int CurrentStep => Quest.currentStepIndex;

    public DailyQuestPreset.Step Step => Preset.steps[Math.Min(CurrentStep, Preset.steps.Count - 1)];

    public bool IsComplete => Quest.isComplete || CurrentStep >= Preset.steps.Count;

    public bool IsOpen => GameController.Instance.IsFeatureOpen(settings => settings.DailyQuestOpenMatch3Level);

    /// <summary>How many of the collected symbols the player has seen arrive on the map, for the current step.</summary>
    public int ShownCount => Quest.currentStepCollected;

    /// <summary>
    /// How many symbols the player has collected for the current step, including those
    /// that have not arrived on the map yet. May be more than the goal of the step.
    /// </summary>
    public int CollectedCount => ShownCount + counter.PendingCount;

    /// <inheritdoc cref="SymbolCounter.IsDoubled"/>
    public bool IsDoubled => counter.IsDoubled;

    public int SecondsLeft => Data.CurrentDailyQuestEndingTime - GameServerTimer.GetServerTime();

    static DailyQuestData Data => StorageController.Part<DailyQuestData>();

    static ref DailyQuestData.CurrentQuestConfigure Quest => ref Data.QuestToday;

    /// <summary>
    /// Whether the current step is full, but the player has not seen this on the map
    /// yet. The quest then continues after its end, so that the gifts are not lost.
    /// </summary>
    bool HasFilledStep => IsOpen && !IsComplete && CollectedCount >= Step.goal;

    static bool IsWeekend => DateTimeUtils.UnixTimeToDateTime(Data.CurrentDailyQuestEndingTime).DayOfWeek == DayOfWeek.Monday;

    /// <summary>
    /// Called when the player has seen the collected symbols arrive. If the symbols fill the
    /// step, the next step begins. Returns the gifts for the filled step, or an empty list.
    /// </summary>
    public List<PendingReward> Advance()
    {
        if (IsComplete)
            return [];
        Quest.currentStepCollected += counter.Take(Step.goal - ShownCount);
        if (ShownCount < Step.goal)
            return [];
        var reward = Step.reward;
        Quest.currentStepCollected = 0;
        Quest.isComplete = ++Quest.currentStepIndex == Preset.steps.Count;
        AnalyticsController.Track(new QuestComplete(Preset.title, CurrentStep));
        // Saves the gifts as an automatic change, because the player earned them earlier and may only have
        // come to the map now. This must not count as playing when two saves of the player are compared.
        return StorageController.Instance.SaveAutomaticChange(reward.RecordAsPending);
    }

    protected override void Init() => MachineStatistics.Instance.SymbolCounters.Add(counter);

    protected override void OnUpdate()
    {
        if (IsOpen != wasOpen)
        {
            wasOpen = IsOpen;
            QuestBegan.Raise();
        }
        // Quests end at midnight (UTC) after Friday and after Sunday.
        int begin = DateTimeUtils.GetCurrentDate0HourTimeUtc(),
            today = (int)DateTimeUtils.UnixTimeToDateTime(begin).DayOfWeek;
        int end =
            begin
            + (
                today == 0 ? 1
                : today == 6 ? 2
                : 6 - today
            ) * DateTimeUtils.SECONDS_IN_DAY;
        if (Data.CurrentDailyQuestEndingTime == end || HasFilledStep)
            return;
        Data.CurrentDailyQuestEndingTime = end;
        counter.Take();
        Quest = default;
        QuestBegan.Raise();
    }
}
