namespace Hopreel.Game.Analytics;

/// <summary>What is reported to the game server: content/settings/AnalyticsSettings.json.</summary>
public sealed class AnalyticsSettings
{
    /// <summary>Turns all reports off, except in production builds.</summary>
    public bool disable;

    public List<Milestone> milestones = [];

    public bool Disable => disable && !ResourceManager.GetGeneralSettings().IsProductionBuild();
}
