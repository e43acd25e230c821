using System.Text.Json.Serialization;

namespace Hopreel.Game.Shop.Offers;

/// <summary>
/// A group of players that an offer of the game server can be limited to. The group is defined by how much its players have paid and when they last
/// bought something.
/// </summary>
public sealed class OfferSegment
{
    /// <summary>The price in dollars that is assumed for a purchase whose price is not known.</summary>
    const float AssumedDeposit = .99f;

    [JsonPropertyName("id")]
    public string Id = "";

    /// <summary>
    /// Whether the group is for players who have ever made a larger purchase. Groups of other players use only <see cref="RegTimeMin"/> and
    /// <see cref="RegTimeMax"/>.
    /// </summary>
    [JsonPropertyName("isDepositor")]
    public bool IsDepositor;

    /// <summary>The lowest number of days since the last purchase.</summary>
    [JsonPropertyName("ldtmin")]
    public int LastDepositTimeMin;

    /// <summary>The highest number of days since the last purchase.</summary>
    [JsonPropertyName("ldtmax")]
    public int LastDepositTimeMax;

    /// <summary>The lowest price of the last purchase, in dollars.</summary>
    [JsonPropertyName("ldvmin")]
    public float LastDepositValueMin;

    /// <summary>The price of the last purchase must be below this, in dollars.</summary>
    [JsonPropertyName("ldvmax")]
    public float LastDepositValueMax;

    /// <summary>The lowest price of the player's largest purchase, in dollars.</summary>
    [JsonPropertyName("mdvmin")]
    public float MaxDepositValueMin;

    /// <summary>The price of the player's largest purchase must be below this, in dollars.</summary>
    [JsonPropertyName("mdvmax")]
    public float MaxDepositValueMax;

    /// <summary>The lowest number of days without a purchase. Used only if <see cref="IsDepositor"/> is false.</summary>
    [JsonPropertyName("regmin")]
    public int RegTimeMin;

    /// <summary>The highest number of days without a purchase. Used only if <see cref="IsDepositor"/> is false.</summary>
    [JsonPropertyName("regmax")]
    public int RegTimeMax;

    /// <summary>Whether the player belongs to the group.</summary>
    public bool Includes(IAPHistory history)
    {
        int days = history.GetDaysWithoutPurchase();
        if (history.IsDepositor() != IsDepositor)
            return false;
        return IsDepositor
            ? days >= LastDepositTimeMin
                && days <= LastDepositTimeMax
                && IsBetween(history.LastDepositValue, LastDepositValueMin, LastDepositValueMax)
                && IsBetween(history.MaxDepositValue, MaxDepositValueMin, MaxDepositValueMax)
            : days >= RegTimeMin && days <= RegTimeMax;
    }

    static bool IsBetween(float deposit, float min, float max)
    {
        float value = deposit == 0 ? AssumedDeposit : deposit;
        return value >= min && value < max;
    }
}
