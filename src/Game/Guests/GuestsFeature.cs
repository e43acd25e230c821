namespace Hopreel.Game.Guests;

/// <summary>Those who live at the fairs: they walk about, have a word for whoever taps them, and are glad with the player.</summary>
public sealed class GuestsFeature : Feature
{
    public override SavePart[] Save => [SavePart.Of<NPCData>("npcData")];

    public override Action[] Managers => [NPCController.Wake];

    public override void Greet() => NPCController.Instance!.Welcome();
}
