using System.Text.Json.Serialization;

namespace Hopreel.Game.Shop.Offers;

/// <summary>Players who have bought much, or little, and not for some time, as the game server's list describes them.</summary>
public sealed class OfferSegment
{
    /// <summary>What counts for a purchase whose price is not known.</summary>
    const float LeastDeposit = .99f;

    [JsonPropertyName("id")] public string Id = "";

    /// <summary>It is about those who have bought more than a trifle. The others are known by <see cref="RegTimeMin"/> alone.</summary>
    [JsonPropertyName("isDepositor")] public bool IsDepositor;

    /// <summary>Days without a purchase.</summary>
    [JsonPropertyName("ldtmin")] public int LastDepositTimeMin;
    [JsonPropertyName("ldtmax")] public int LastDepositTimeMax;

    /// <summary>Dollars, the upper end excluded.</summary>
    [JsonPropertyName("ldvmin")] public float LastDepositValueMin;
    [JsonPropertyName("ldvmax")] public float LastDepositValueMax;
    [JsonPropertyName("mdvmin")] public float MaxDepositValueMin;
    [JsonPropertyName("mdvmax")] public float MaxDepositValueMax;

    /// <inheritdoc cref="LastDepositTimeMin"/>
    [JsonPropertyName("regmin")] public int RegTimeMin;
    [JsonPropertyName("regmax")] public int RegTimeMax;

    /// <summary>Whether the player is one of them.</summary>
    public bool Includes(IAPHistory history)
    {
        int days = history.GetDaysWithoutPurchase();
        if (history.IsDepositor() != IsDepositor) return false;
        return IsDepositor
            ? days >= LastDepositTimeMin && days <= LastDepositTimeMax
                && IsBetween(history.LastDepositValue, LastDepositValueMin, LastDepositValueMax)
                && IsBetween(history.MaxDepositValue, MaxDepositValueMin, MaxDepositValueMax)
            : days >= RegTimeMin && days <= RegTimeMax;
    }

    static bool IsBetween(float deposit, float least, float most) => (deposit == 0 ? LeastDeposit : deposit) is var value && value >= least && value < most;
}
