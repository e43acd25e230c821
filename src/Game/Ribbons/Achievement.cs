using System.Text.Json.Serialization;
using Hopreel.Common.Ui.Map.Travel;
using Hopreel.Game.Slot.Statistics;
using Hopreel.Phone;

namespace Hopreel.Game.Ribbons;

/// <summary>An achievement: a row of content/settings/achievementsData.json.</summary>
public sealed class Achievement
{
    /// <summary>The values that achievements can be measured by, each with the icon for its ribbon.</summary>
    static readonly Dictionary<string, (string Icon, Func<int> Count)> measures = new()
    {
        ["spins"] = ("icons/slot-machine", () => StorageController.Progress.Spin),
        ["level"] = ("icons/stars", () => StorageController.Progress.HighestLevel),
        ["levelsInRow"] = ("icons/heart", () => StorageController.Progress.LevelsInRowWithOutFail),
        ["winsInRow"] = ("icons/coins", () => Machine.sschainWin),
        ["raids"] = ("icons/rabbit-hat", () => Machine.raidx3),
        ["attacks"] = ("icons/candy-machine", () => Machine.attackx3),
        ["threeStars"] = ("icons/crown", () => Machine.heartx3),
        ["fairs"] = ("icons/tent", () => AreaController.OpenFairs.Count()),
    };

    [JsonConverter(typeof(JsonStringEnumConverter))]
    public AchievementIds uid;

    /// <summary>The achievement's ID in the game service of Android phones.</summary>
    public string gplayId = "";

    /// <summary>The achievement's ID in the game service of iOS phones.</summary>
    public string iosId = "";

    /// <summary>
    /// The value that is measured, as a key of <see cref="measures"/>. An achievement without a known value cannot be reached and is never shown.
    /// </summary>
    public string figure = "";

    public int atLeast = 1;

    /// <summary>
    /// All achievements, in the order of the settings file. Achievements with the same <see cref="figure"/> follow each other, the easiest first.
    /// </summary>
    public static List<Achievement> All => ResourceManager.GetSettings<List<Achievement>>("achievementsData");

    /// <summary>
    /// All achievements, grouped into ribbons. A ribbon contains the achievements with the same <see cref="figure"/>, which are its steps.
    /// </summary>
    public static IEnumerable<IGrouping<string, Achievement>> Ribbons =>
        All.Where(achievement => measures.ContainsKey(achievement.figure)).GroupBy(achievement => achievement.figure);

    public string Icon => measures[figure].Icon;

    /// <summary>How many steps of the ribbon follow after this achievement. 0 for the last one.</summary>
    public int LaterStepCount => Ribbons.First(ribbon => ribbon.Key == figure).Reverse().ToList().IndexOf(this);

    /// <summary>Tells the player what to do for the achievement.</summary>
    public string Description => Language.GetPluralized($"Ribbon.{figure}", atLeast);

    public bool IsCompleted => Completed.Exists(known => known.id == (int)uid);

    internal bool IsReached => measures[figure].Count() >= atLeast;

    internal AchievementKeys Keys => new($"{uid}", gplayId, iosId);

    static List<AchievementData> Completed => StorageController.Progress.CompletedAchievements;

    static ref SSlotMachine Machine => ref MachineStatistics.Instance.slotMachine;
}
