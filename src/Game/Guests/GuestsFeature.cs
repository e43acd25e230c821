namespace Hopreel.Game.Guests;

/// <summary>The guests: characters who live at the fairs. They walk about on the map, talk when they are tapped, and celebrate with the player.</summary>
public sealed class GuestsFeature : Feature
{
    public override SavePart[] SaveParts => [SavePart.Of<NPCData>("npcData")];

    public override Action[] Managers => [NPCController.EnsureCreated];

    public override void QueueAnnouncements() => NPCController.Instance.StartVisits();
}
