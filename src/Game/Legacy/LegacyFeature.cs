namespace Hopreel.Game.Legacy;

/// <summary>The characters of the map.</summary>
public sealed class LegacyFeature : Feature
{
    public override SavePart[] Save => [SavePart.Of<NPCData>("npcData")];
}
