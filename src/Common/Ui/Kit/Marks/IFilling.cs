namespace Hopreel.Common.Ui.Kit.Marks;

/// <summary>Something on the map that fills up with collected items while the player watches. In that time, no window or message appears by itself.</summary>
public interface IFilling
{
    bool IsFilling { get; }
}
