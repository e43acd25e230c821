namespace Hopreel.Game.Analytics;

/// <summary>Something that a player comes to in time, such as the third visit: a row of content/settings/AnalyticsSettings.json.</summary>
public sealed class Milestone
{
    /// <summary>What milestones may be measured in besides. Ads bring the acts that were watched; without them, one that counts acts is never reached.</summary>
    public static readonly BroughtFor<string, Func<int>> MoreFigures = new();

    static readonly Dictionary<string, Func<int>> figures = new()
    {
        ["visits"] = () => StorageController.User.loginCount,
        ["minutes"] = () => (int)(StorageController.User.onlineTime / 60),
        ["spins"] = () => StorageController.Progress.Spin,
        ["level"] = () => StorageController.Progress.HighestLevel,
        ["coinsSpent"] = () => StorageController.Part<AdjustData>().coinsSpent,
        ["windowShopping"] = () => StorageController.Part<AdjustData>().windowShopping,
        ["purchases"] = () => StorageController.Part<IAPData>().transactions.Count,
        ["facebook"] = () => StorageController.Progress.EverLoginToFacebook ? 1 : 0,
    };

    public string name = "";

    /// <summary>What it is measured in, by its name in <see cref="figures"/> or <see cref="MoreFigures"/>.</summary>
    public string figure = "visits";

    public int atLeast = 1;

    /// <summary>It can be reached from this day after the player's first on, and on so many days.</summary>
    public int fromDay, days = int.MaxValue;

    /// <summary>Counts it; null for a figure that nobody knows.</summary>
    internal Func<int>? Count => figures.GetValueOrDefault(figure) ?? MoreFigures[figure];

    bool IsReached => History.GetDaysFromFirstLaunch() - fromDay is >= 0 and var day && day < days && Count?.Invoke() >= atLeast;

    static IAPHistory History => StorageController.Part<IAPData>().IAPHistory;

    /// <summary>Reports those that the player has come to since the last look.</summary>
    internal static void Look(List<Milestone> all)
    {
        var reached = StorageController.Part<AdjustData>().events;
        foreach (var milestone in all)
        {
            if (reached.Contains(milestone.name) || !milestone.IsReached) continue;
            reached.Add(milestone.name);
            // Told again after a kill or a lost save, it still counts once.
            AnalyticsController.Track(new MilestoneReached(milestone.name) { Id = $"milestone {milestone.name}" });
        }
    }
}
