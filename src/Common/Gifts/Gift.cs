using System.Text.Json;
using System.Text.Json.Serialization;

namespace Hopreel.Common.Gifts;

/// <summary>
/// Some goods for the player, as settings and the server's lists give them: <c>{ "id": "Coins", "amount": 200 }</c>.
/// What lasts for a time is counted in minutes there.
/// </summary>
public class Gift : IWeightObject, IJsonOnDeserialized
{
    /// <summary>Names that lists use beside those of <see cref="Goods"/>.</summary>
    static readonly Dictionary<string, Goods> names = new(StringComparer.OrdinalIgnoreCase)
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

    [JsonInclude] string id = "";
    [JsonInclude] int amount = 1;

    /// <summary>So many more for each level that the player has gained.</summary>
    [JsonInclude] int aLevel = 0;

    int count;

    /// <summary>Its chance among others where some are drawn.</summary>
    [JsonInclude] float weight = 1;

    public Gift() => Goods = Goods.Coins;

    public Gift(Goods goods, int count) => (Goods, this.count) = (goods, count);

    public Goods Goods { get; private set; }

    /// <summary>How many, or how many seconds.</summary>
    public int Count => aLevel == 0 ? count : CountAt(GameController.Instance!.Level);

    /// <summary>The key of what is said beside it where it is won alone; "" for nothing.</summary>
    [JsonInclude, JsonPropertyName("text")] public string TextKey { get; private set; } = "";

    float IWeightObject.Weight => weight;

    /// <inheritdoc cref="Count"/>
    /// <param name="level">The player's.</param>
    public int CountAt(int level) => count + aLevel * Math.Max(0, level - 1);

    /// <summary>How the list that names it counts what lasts.</summary>
    protected virtual int SecondsPerUnit => 60;

    /// <summary>From now on it is the player's. Let it fly to him when he has seen it.</summary>
    public PendingReward Owe() => GameController.Instance!.Owe(Goods, Count);

    // A list that promises what this build cannot give must not be sold.
    void IJsonOnDeserialized.OnDeserialized()
    {
        Goods = names.GetValueOrDefault(id) ?? Goods.Find(id.ToLowerInvariant()) ?? throw new JsonException($"no such gift: \"{id}\"");
        count = amount > 0 ? amount * (Goods.Lasts ? SecondsPerUnit : 1) : throw new JsonException($"so much of {id} is no gift: {amount}");
    }
}
