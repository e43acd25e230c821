namespace Hopreel.Engine.Interface;

/// <summary>Toggles of which at most one is on. A tap on the one that is on turns it off only if <see cref="AllowsSwitchOff"/> is set.</summary>
public sealed class ToggleGroup
{
    internal readonly List<Toggle> Members = [];

    public bool AllowsSwitchOff { get; init; }

    internal void TurnOthersOff(Toggle chosen)
    {
        foreach (var other in Members.ToArray())
            if (other != chosen)
                other.IsOn = false;
    }
}
