namespace Hopreel.Game.Analytics;

/// <summary>Something that players reach over time, such as the third start of the game: a row of content/settings/AnalyticsSettings.json.</summary>
public sealed class Milestone
{
    static readonly Dictionary<string, Func<int>> figures = new()
    {
        ["sessions"] = () => StorageController.User.loginCount,
        ["onlineTime"] = () => (int)(StorageController.User.SecondsPlayed / 60),
        ["spins"] = () => StorageController.Progress.Spin,
        ["level"] = () => StorageController.Progress.HighestLevel,
        ["coinSpent"] = () => StorageController.Part<AdjustData>().coinsSpent,
        ["windowShopping"] = () => StorageController.Part<AdjustData>().windowShopping,
        ["purchases"] = () => StorageController.Part<IAPData>().transactions.Count,
        ["logins"] = () => StorageController.Progress.EverLoginToFacebook ? 1 : 0,
    };

    public string name = "";

    /// <summary>The value that is measured, as a key of <see cref="figures"/> or <see cref="AnalyticsController.MoreFigures"/>. Reported by this name.</summary>
    public string figure = "sessions";

    public int atLeast = 1;

    /// <summary>The first day on which the milestone can be reached. Day 0 is the first 24 hours after the player's first start.</summary>
    public int fromDay;

    /// <summary>For how many days the milestone can be reached, from <see cref="fromDay"/> on.</summary>
    public int days = int.MaxValue;

    /// <summary>
    /// A function that returns the current value of <see cref="figure"/>. Null if no feature provides this value. The milestone is then never reached.
    /// </summary>
    internal Func<int>? Count => figures.GetValueOrDefault(figure) ?? AnalyticsController.MoreFigures[figure];

    bool IsReached => History.GetDaysFromFirstLaunch() - fromDay is >= 0 and var day && day < days && Count?.Invoke() >= atLeast;

    static IAPHistory History => StorageController.Part<IAPData>().IAPHistory;

    /// <summary>Reports the milestones that the player has reached since the last call.</summary>
    internal static void ReportReached(List<Milestone> all)
    {
        var reached = StorageController.Part<AdjustData>().events;
        foreach (var milestone in all)
        {
            if (reached.Contains(milestone.name) || !milestone.IsReached)
                continue;
            reached.Add(milestone.name);
            // The fixed ID makes the server count a repeated report only once, for example after a crash or a lost save.
            AnalyticsController.Track(new MilestoneReached(milestone) { Id = $"milestone {milestone.name}" });
        }
    }
}
