/*
 * Lets code read a float weight from objects of unrelated types.
 */
namespace Hopreel.Game.Core.Foundation;

public interface IWeightObject
{
    float Weight { get; }
}
