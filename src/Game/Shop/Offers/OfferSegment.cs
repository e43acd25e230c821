using System.Text.Json.Serialization;

namespace Hopreel.Game.Shop.Offers;

/// <summary>A group of players in the game server's list of offers. It depends on how much they have paid and when they last bought something.</summary>
public sealed class OfferSegment
{
    /// <summary>Price in dollars that is assumed for a purchase if its price is not known.</summary>
    const float AssumedDeposit = .99f;

    [JsonPropertyName("id")]
    public string Id = "";

    /// <summary>
    /// Whether the group is for players who have paid more than small change at once. Other groups use only <see cref="RegTimeMin"/> and
    /// <see cref="RegTimeMax"/>.
    /// </summary>
    [JsonPropertyName("isDepositor")]
    public bool IsDepositor;

    /// <summary>Days without a purchase, both limits included.</summary>
    [JsonPropertyName("ldtmin")]
    public int LastDepositTimeMin;

    [JsonPropertyName("ldtmax")]
    public int LastDepositTimeMax;

    /// <summary>In dollars, the upper limit excluded.</summary>
    [JsonPropertyName("ldvmin")]
    public float LastDepositValueMin;

    [JsonPropertyName("ldvmax")]
    public float LastDepositValueMax;

    [JsonPropertyName("mdvmin")]
    public float MaxDepositValueMin;

    [JsonPropertyName("mdvmax")]
    public float MaxDepositValueMax;

    /// <inheritdoc cref="LastDepositTimeMin"/>
    [JsonPropertyName("regmin")]
    public int RegTimeMin;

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

    static bool IsBetween(float deposit, float min, float max) => (deposit == 0 ? AssumedDeposit : deposit) is var value && value >= min && value < max;
}
