/*
 * Supplies the relative weight by which WeightedCollection picks an item at random.
 */
namespace Hopreel.Common.Core.Foundation;

public interface IWeightObject
{
    float Weight { get; }
}
