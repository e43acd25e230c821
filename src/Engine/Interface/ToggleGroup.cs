namespace Hopreel.Engine.Interface;

/// <summary>A group of toggles of which at most one is on.</summary>
public sealed class ToggleGroup
{
    internal readonly List<Toggle> Members = [];

    /// <summary>Whether a tap on the toggle that is on turns it off. If false, the tap changes nothing.</summary>
    public bool AllowsSwitchOff { get; init; }

    internal void TurnOthersOff(Toggle chosen)
    {
        foreach (var other in Members.ToArray())
            if (other != chosen)
                other.IsOn = false;
    }
}
