namespace Hopreel.Common.Ui.Kit.Marks;

/// <summary>Something on the map that fills with what was collected, while the player watches. Nothing else happens by itself meanwhile.</summary>
public interface IFilling
{
    bool IsFilling { get; }
}
