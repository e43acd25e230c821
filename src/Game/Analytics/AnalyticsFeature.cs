namespace Hopreel.Game.Analytics;

/// <summary>Reports to the game server how the game is played.</summary>
public sealed class AnalyticsFeature : Feature
{
    public override SavePart[] SaveParts => [SavePart.Of<AdjustData>("adjustData")];

    public override Action[] Managers => [AnalyticsController.EnsureCreated];
}
