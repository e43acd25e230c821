namespace Hopreel.Common.Ui.Kit.Marks;

/// <summary>Something on the map that fills up with collected items while the player watches. Nothing else happens by itself in that time.</summary>
public interface IFilling
{
    bool IsFilling { get; }
}
