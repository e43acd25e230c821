using System.Text.Json.Serialization;
using Hopreel.Common.Ui.Map.Travel;
using Hopreel.Game.Slot.Statistics;
using Hopreel.Phone;

namespace Hopreel.Game.Ribbons;

/// <summary>Something to achieve: a row of content/settings/achievementsData.json.</summary>
public sealed class Achievement
{
    /// <summary>What achievements are measured in, with the icon on their ribbons.</summary>
    static readonly Dictionary<string, (string Icon, Func<int> Count)> figures = new()
    {
        ["spins"] = ("icons/slot-machine", () => StorageController.Progress.Spin),
        ["level"] = ("icons/stars", () => StorageController.Progress.HighestLevel),
        ["levelsInRow"] = ("icons/heart", () => StorageController.Progress.LevelsInRowWithOutFail),
        ["winsInRow"] = ("icons/coins", () => Machine.sschainWin),
        ["raids"] = ("icons/rabbit-hat", () => Machine.raidx3),
        ["attacks"] = ("icons/candy-machine", () => Machine.attackx3),
        ["threeStars"] = ("icons/crown", () => Machine.heartx3),
        ["fairs"] = ("icons/tent", () => AreaController.Opened.Count()),
    };

    [JsonConverter(typeof(JsonStringEnumConverter))] public AchievementIds uid;

    /// <summary>What the services of phones call it.</summary>
    public string gplayId = "", iosId = "";

    /// <summary>What is counted, by its name in <see cref="figures"/>. Without one it cannot be reached here, and is never shown.</summary>
    public string figure = "";

    public int atLeast = 1;

    /// <summary>As the table has them: those of one figure follow each other, the easiest first.</summary>
    public static List<Achievement> All => ResourceManager.GetSettings<List<Achievement>>("achievementsData");

    /// <summary>The ribbons that there are: one for each figure, with a step for each achievement.</summary>
    public static IEnumerable<IGrouping<string, Achievement>> Ribbons =>
        All.Where(achievement => figures.ContainsKey(achievement.figure)).GroupBy(achievement => achievement.figure);

    public string Icon => figures[figure].Icon;

    /// <summary>Its step among those of its figure, from 0 on.</summary>
    public int Step => Ribbons.First(ribbon => ribbon.Key == figure).ToList().IndexOf(this);

    /// <summary>What is to be done for it.</summary>
    public string Words => Language.GetPluralized($"Ribbon.{figure}", atLeast);

    public bool IsCompleted => Completed.Exists(known => known.id == (int)uid);

    internal bool IsReached => figures[figure].Count() >= atLeast;

    internal AchievementKeys Keys => new($"{uid}", gplayId, iosId);

    static List<AchievementData> Completed => StorageController.Progress.CompletedAchievements;

    static ref SSlotMachine Machine => ref MachineStatistics.Instance!.slotMachine;
}
