namespace Hopreel.Game.Analytics;

/// <summary>What is reported of the game: content/settings/AnalyticsSettings.json.</summary>
public sealed class AnalyticsSettings
{
    /// <summary>Nothing is, unless this build is in the players' hands.</summary>
    public bool disable;

    public List<Milestone> milestones = [];

    public bool Disable => disable && !ResourceManager.GetGeneralSettings().IsProductionBuild();
}
