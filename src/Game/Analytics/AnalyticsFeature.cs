namespace Hopreel.Game.Analytics;

/// <summary>How the game is played, counted.</summary>
public sealed class AnalyticsFeature : Feature
{
    public override SavePart[] Save => [SavePart.Of<AdjustData>("adjustData")];

    public override Action[] Managers => [AnalyticsController.Wake, CloudServicesController.Wake];
}
