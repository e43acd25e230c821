using Hopreel.Phone;

namespace Hopreel.Common.Core.State;

/// <summary>The player's purchases. The shop changes the fields directly.</summary>
public sealed class IAPData : BaseData
{
    public IAPHistory IAPHistory = new();

    /// <summary>The store's IDs of all purchases whose goods the player has received.</summary>
    public List<string> transactions = [];
}
