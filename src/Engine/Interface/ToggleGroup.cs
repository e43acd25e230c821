namespace Hopreel.Engine.Interface;

/// <summary>A group of toggles of which at most one is on.</summary>
public sealed class ToggleGroup
{
    internal readonly List<Toggle> Members = [];

    internal void TurnOthersOff(Toggle chosen)
    {
        foreach (var other in Members.ToArray())
            if (other != chosen)
                other.IsOn = false;
    }
}
