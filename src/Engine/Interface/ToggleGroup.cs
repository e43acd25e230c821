namespace Hopreel.Engine.Interface;

/// <summary>Toggles of which one at most is on. A tap on the one that is on leaves it so, unless none may be.</summary>
public sealed class ToggleGroup
{
    internal readonly List<Toggle> Members = [];

    public bool MayBeNone { get; init; }

    internal void TurnOthersOff(Toggle chosen)
    {
        foreach (var other in Members.ToArray())
            if (other != chosen) other.On = false;
    }
}
