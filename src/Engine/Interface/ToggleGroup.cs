namespace Hopreel.Engine.Interface;

/// <summary>Toggles of which at most one is on. A tap on the one that is on turns it off only if <see cref="MayBeNone"/> is set.</summary>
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
