using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Slot.Statistics;

namespace Hopreel.Game.Daily.Quests;

/// <summary>
/// A quest for the working days and one for the weekend, each a chain of steps that spins fill. The machine counts what was
/// collected, and the quest takes it as the player sees it arrive.
/// </summary>
public sealed class DailyQuestController : SceneSingleton<DailyQuestController>
{
    readonly DailyQuestPresets presets = AssetBundlesLoader.Instance.GetSettingsAsset<DailyQuestPresets>("DailyQuestPresets") ?? new();

    readonly SymbolCount count;

    bool wasOpen;

    public DailyQuestController() => count = new(() => Preset.collects, () => ref Data.collected)
    {
        IsOn = () => IsOpen && !IsComplete, Icon = () => Preset.icon, Tip = () => SlotMachines.TextOn($"{Preset.title}.Text"), Taken = () => Shown, Goal = () => Step.goal,
    };

    /// <summary>Another quest has begun, or quests have opened to the player.</summary>
    public event Action? QuestBegan;

    /// <summary>The steps and what they collect.</summary>
    public DailyQuestPreset Preset => IsWeekend ? presets.weekend : presets.weekday;

    /// <summary>The step that is being filled, from 0.</summary>
    public int CurrentStep => Quest.currentStepIndex;

    public DailyQuestPreset.Step Step => Preset.steps[Math.Min(CurrentStep, Preset.steps.Count - 1)];

    public bool IsComplete => Quest.isComplete || CurrentStep >= Preset.steps.Count;

    public bool IsOpen => GameController.Instance!.IsAbove(settings => settings.DailyQuestOpenMatch3Level);

    /// <summary>As much as the player has seen fly into the quest.</summary>
    public int Shown => Quest.currentStepCollected;

    /// <summary>As much as he has collected for this step; it may be more than its goal.</summary>
    public int Collected => Shown + count.Waiting;

    /// <inheritdoc cref="SymbolCount.IsDoubled"/>
    public bool IsDoubled => count.IsDoubled;

    public int SecondsLeft => Data.CurrentDailyQuestEndingTime - GameServerTimer.GetServerTime();

    static DailyQuestData Data => StorageController.Part<DailyQuestData>();

    static ref DailyQuestData.CurrentQuestConfigure Quest => ref Data.QuestToday;

    /// <summary>A step is full and the player has not been on the map since. Its gifts wait for him, also beyond the quest's end.</summary>
    bool HasFilledStep => IsOpen && !IsComplete && Collected >= Step.goal;

    static bool IsWeekend => DateTimeUtils.UnixTimeToDateTime(Data.CurrentDailyQuestEndingTime).DayOfWeek == DayOfWeek.Monday;

    /// <summary>The player has seen arrive what was collected. When that fills the step, its gifts are his and the next step begins.</summary>
    public List<PendingReward> Show()
    {
        if (IsComplete) return [];
        Quest.currentStepCollected += count.Take(Step.goal - Shown);
        if (Shown < Step.goal) return [];
        var reward = Step.reward;
        Quest.currentStepCollected = 0;
        Quest.isComplete = ++Quest.currentStepIndex == Preset.steps.Count;
        AnalyticsController.Track(new QuestComplete(Preset.title, CurrentStep));
        // He has played for it before, and may just have come.
        return StorageController.Instance!.SaveUnplayed(reward.Owe);
    }

    protected override void Init() => MachineStatistics.Instance!.Counts.Add(count);

    protected override void OnUpdate()
    {
        if (IsOpen != wasOpen)
        {
            wasOpen = IsOpen;
            QuestBegan.Raise();
        }
        // Working days end with Friday, weekends with Sunday.
        int begin = DateTimeUtils.GetCurrentDate0HourTimeUtc(), today = (int)DateTimeUtils.UnixTimeToDateTime(begin).DayOfWeek;
        int end = begin + (today == 0 ? 1 : today == 6 ? 2 : 6 - today) * DateTimeUtils.SECONDS_IN_DAY;
        if (Data.CurrentDailyQuestEndingTime == end || HasFilledStep) return;
        Data.CurrentDailyQuestEndingTime = end;
        count.Take();
        Quest = default;
        QuestBegan.Raise();
    }
}
