namespace Hopreel.Game.Guests;

/// <summary>A guest as the settings describe him.</summary>
public sealed class NPCConfigure
{
    /// <summary>His number in the save, for good.</summary>
    public int id;

    /// <summary>His rig, after which his texts are called too.</summary>
    public string template = "";

    /// <summary>The level of the player from which on he shows himself.</summary>
    public int availableMatch3Level;

    /// <summary>What he sounds like when he is tapped.</summary>
    public string sound = "rabbitClick";

    /// <summary>What he does with each of his lines, in their order.</summary>
    public CharacterSkeletalPose[] says = [];

    /// <summary>All that he may look like, to be drawn before he comes.</summary>
    public IEnumerable<string> Pictures => Rigs.Get(template).Pictures;

    /// <summary>The text with which he says who he is.</summary>
    public string Hello => $"Guest.{template}.Hello";

    /// <param name="number">From 0.</param>
    public string Line(int number) => $"Guest.{template}.{number + 1}";
}
