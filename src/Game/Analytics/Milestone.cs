namespace Hopreel.Game.Analytics;

/// <summary>Something that a player comes to in time, such as the third visit: a row of content/settings/AnalyticsSettings.json.</summary>
public sealed class Milestone
{
    static readonly PerRun<Dictionary<string, Func<Milestone, int>>> figures = new(() => new()
    {
        ["visits"] = _ => StorageController.User.loginCount,
        ["minutes"] = _ => (int)(StorageController.User.onlineTime / 60),
        ["spins"] = _ => StorageController.Progress.Spin,
        ["level"] = _ => StorageController.Progress.HighestLevel,
        ["coinsSpent"] = _ => StorageController.Part<AdjustData>().coinsSpent,
        ["windowShopping"] = _ => StorageController.Part<AdjustData>().windowShopping,
        ["purchases"] = _ => History._itemsList.Sum(item => item.PurchaseCount),
        ["facebook"] = _ => StorageController.Progress.EverLoginToFacebook ? 1 : 0,
    });

    public string name = "";

    /// <summary>One of visits, minutes, spins, level, coinsSpent, windowShopping (seconds in the shop), purchases, acts and facebook.</summary>
    public string figure = "visits";

    public int atLeast = 1;

    /// <summary>It can be reached from this day after the player's first on, and on so many days.</summary>
    public int fromDay, days = int.MaxValue;

    /// <summary>Of acts: only those there.</summary>
    public string placement = "";

    /// <summary>What milestones are measured in. A feature adds what it counts.</summary>
    public static Dictionary<string, Func<Milestone, int>> Figures => figures.Value;

    bool IsReached => History.GetDaysFromFirstLaunch() - fromDay is >= 0 and var day && day < days && Figures.GetValueOrDefault(figure)?.Invoke(this) >= atLeast;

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
