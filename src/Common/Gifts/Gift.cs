using System.Text.Json;
using System.Text.Json.Serialization;

namespace Hopreel.Common.Gifts;

/// <summary>
/// An amount of one kind of goods for the player, as written in settings and in the game server's lists: <c>{ "id": "Coins", "amount": 200 }</c>. For goods
/// that last for a time, the amount written there is in minutes.
/// </summary>
public class Gift : IWeightObject, IJsonOnDeserialized
{
    /// <summary>Ids that settings and server lists may use besides the names in <see cref="Goods"/>.</summary>
    static readonly Dictionary<string, Goods> goodsByAlias = new(StringComparer.OrdinalIgnoreCase)
    {
        ["Lives"] = Goods.Hearts,
        ["LivesRefill"] = Goods.Hearts,
        ["OneLiveRefill"] = Goods.Hearts,
        ["RandomCoins"] = Goods.Coins,
        ["Timed_Lives"] = Goods.InfiniteLives,
        ["Timed_Collected_Chipx2"] = Goods.DoubleCollect,
        ["Timed_Collected_Bonusx2"] = Goods.DoubleCollect,
        ["Timed_Collected_FishFlyx2"] = Goods.DoubleCollect,
        ["OneMove"] = Goods.Of(BoosterType.BonusMoves),
        ["ThreeMoves"] = Goods.Of(BoosterType.BonusMoves3),
        ["BattlePass"] = Goods.SeasonPass,
    };

    [JsonInclude]
    string id = "";

    [JsonInclude]
    int amount = 1;

    /// <summary>By how much <see cref="Count"/> grows with each level that the player gains. In seconds for goods that last for a time.</summary>
    [JsonInclude]
    int aLevel = 0;

    int count;

    /// <summary>Relative probability. Used where one of several gifts is picked at random.</summary>
    [JsonInclude]
    float weight = 1;

    public Gift() => Goods = Goods.Coins;

    public Gift(Goods goods, int count) => (Goods, this.count) = (goods, count);

    public Goods Goods { get; private set; }

    /// <summary>The amount. In seconds for goods that last for a time.</summary>
    public int Count => aLevel == 0 ? count : CountAt(GameController.Instance.Level);

    /// <summary>Key of the text shown when the gift is won at the bonus wheel; empty for none.</summary>
    [JsonInclude, JsonPropertyName("text")]
    public string TextKey { get; private set; } = "";

    float IWeightObject.Weight => weight;

    /// <inheritdoc cref="Count"/>
    /// <param name="level">The player's level.</param>
    public int CountAt(int level) => count + aLevel * Math.Max(0, level - 1);

    /// <summary>For goods that last for a time: the unit in which settings and server lists give the amount, in seconds. 60 means minutes.</summary>
    protected virtual int SecondsPerUnit => 60;

    /// <summary>
    /// Records in the save that the player is owed the gift. Pass the result to <c>UIAnimationAssistant.Fly</c> when the player has seen the gift.
    /// </summary>
    public PendingReward RecordAsPending() => GameController.Instance.AddPendingReward(Goods, Count);

    // Throws if this build does not know the goods, because the game must not sell what it cannot give.
    void IJsonOnDeserialized.OnDeserialized()
    {
        Goods = goodsByAlias.GetValueOrDefault(id) ?? Goods.Find(id.ToLowerInvariant()) ?? throw new JsonException($"no such gift: \"{id}\"");
        count = amount > 0 ? amount * (Goods.IsTimed ? SecondsPerUnit : 1) : throw new JsonException($"the amount of {id} must be positive: {amount}");
    }
}
