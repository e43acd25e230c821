namespace Hopreel.Game.Guests;

/// <summary>The settings of a guest.</summary>
public sealed class NPCConfigure
{
    /// <summary>The guest's number in the save. It must never change.</summary>
    public int id;

    /// <summary>Name of the guest's rig, and part of the keys of the guest's texts.</summary>
    public string template = "";

    /// <summary>The guest appears from this level of the player on.</summary>
    public int availableMatch3Level;

    /// <summary>The sound that is played when the player taps the guest.</summary>
    public string sound = "rabbitClick";

    /// <summary>The mood that the guest shows with each of its lines, in the order of the lines.</summary>
    public CharacterSkeletalPose[] says = [];

    /// <summary>All pictures of the guest's rig. They are loaded before the guest appears.</summary>
    public IEnumerable<string> Pictures => Rigs.Get(template).Pictures;

    /// <summary>Key of the text with which the guest introduces itself.</summary>
    public string HelloKey => $"Guest.{template}.Hello";

    /// <summary>Returns the key of one of the guest's lines.</summary>
    /// <param name="number">Counted from 0.</param>
    public string GetLineKey(int number) => $"Guest.{template}.{number + 1}";
}
