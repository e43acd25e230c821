namespace Hopreel.Game.Analytics;

/// <summary>Something that a player comes to in time, such as the third visit: a row of content/settings/AnalyticsSettings.json.</summary>
public sealed class Milestone
{
    static readonly PerRun<Dictionary<string, Func<int>>> figures = new(() => new()
    {
        ["visits"] = () => StorageController.User.loginCount,
        ["minutes"] = () => (int)(StorageController.User.onlineTime / 60),
        ["spins"] = () => StorageController.Progress.Spin,
        ["level"] = () => StorageController.Progress.HighestLevel,
        ["coinsSpent"] = () => StorageController.Part<AdjustData>().coinsSpent,
        ["windowShopping"] = () => StorageController.Part<AdjustData>().windowShopping,
        ["purchases"] = () => History._itemsList.Sum(item => item.PurchaseCount),
        ["facebook"] = () => StorageController.Progress.EverLoginToFacebook ? 1 : 0,
    });

    public string name = "";

    /// <summary>What it is measured in, by its name in <see cref="Figures"/>.</summary>
    public string figure = "visits";

    public int atLeast = 1;

    /// <summary>It can be reached from this day after the player's first on, and on so many days.</summary>
    public int fromDay, days = int.MaxValue;

    /// <summary>What milestones are measured in. Ads add the acts that were watched; without them, a milestone that counts acts is never reached.</summary>
    public static Dictionary<string, Func<int>> Figures => figures.Value;

    bool IsReached => History.GetDaysFromFirstLaunch() - fromDay is >= 0 and var day && day < days && Figures.GetValueOrDefault(figure)?.Invoke() >= atLeast;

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
