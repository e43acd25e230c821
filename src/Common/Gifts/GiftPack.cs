namespace Hopreel.Common.Gifts;

/// <summary>
/// A set of gifts that the player gets together: all of them, or a random selection by weight. The file content/settings/GiftPacks.json has packs by name.
/// </summary>
public sealed class GiftPack
{
    public List<Gift> gifts = [];

    static readonly PerRun<Action<GiftPack, List<PendingReward>>?> given = new(() => null);

    /// <summary>How many of the gifts are picked at random, none of them twice. 0 gives all gifts.</summary>
    public int draws;

    /// <summary>
    /// The look of the box that the gifts come in: the name of a skin of the rig "giftbox", or "chest_" followed by the name of a skin of the rig "chest".
    /// Empty for no box.
    /// </summary>
    public string box = "giftbox_0";

    /// <summary>Key of the text shown with the gifts; empty for none.</summary>
    public string text = "";

    /// <summary>
    /// Tells analytics where the pack came from: its name in the settings, the key of the letter that it came with, the product that was bought for money, or
    /// a name for what gives it, such as "Level". Empty for quests and for what is bought with coins, because these are reported by events of their own.
    /// </summary>
    public string Name { get; internal set; } = "";

    /// <summary>Whether the player has bought the pack for money. For analytics.</summary>
    public bool IsBought { get; internal set; }

    /// <summary>Raised when the save has recorded that the player is owed a pack. Passes the pack and the rewards from it.</summary>
    public static event Action<GiftPack, List<PendingReward>> Given
    {
        add => given.Value += value;
        remove => given.Value -= value;
    }

    /// <summary>Creates the animated box for a value of <see cref="box"/>.</summary>
    public static Skeleton CreateBox(string look)
    {
        var box = new Skeleton(look.StartsWith("chest") ? "chest" : "giftbox");
        box.Player.Skin = look.Replace("chest_", "");
        return box;
    }

    /// <summary>Returns the pack with that name. If there is none, logs an error and returns an empty pack.</summary>
    public static GiftPack Of(string name)
    {
        if (Find(name) is { } pack)
            return pack;
        App.Log.Error($"no gift pack \"{name}\"");
        return new();
    }

    /// <summary>Returns the pack with that name, or null. Downloaded content may replace a pack that ships with the game.</summary>
    public static GiftPack? Find(string name)
    {
        var pack = ResourceManager.GetNewestSettings<Dictionary<string, GiftPack>>("GiftPacks").GetValueOrDefault(name);
        // Uses the pack that ships with the game if this build knows none of the goods in the downloaded pack.
        if (pack is not { gifts.Count: > 0 })
            pack = ResourceManager.GetSettings<Dictionary<string, GiftPack>>("GiftPacks").GetValueOrDefault(name) ?? pack;
        if (pack != null)
            pack.Name = name;
        return pack;
    }

    /// <summary>
    /// Picks the gifts, and records in the save that the player is owed them. When the player has seen the gifts, pass the results to
    /// <c>UIAnimationAssistant.Fly</c>.
    /// </summary>
    public List<PendingReward> RecordAsPending()
    {
        List<PendingReward> rewards = [.. Draw().Select(gift => gift.RecordAsPending())];
        given.Value.Raise(this, rewards);
        return rewards;
    }

    /// <inheritdoc cref="RecordAsPending()"/>
    /// <param name="source">What gives the pack, for its <see cref="Name"/>.</param>
    public List<PendingReward> RecordAsPending(string source)
    {
        Name = source;
        return RecordAsPending();
    }

    /// <summary>Returns all gifts of the pack, or a new random selection if the pack gives only some.</summary>
    public List<Gift> Draw()
    {
        if (draws == 0)
            return [.. gifts];
        var left = new List<Gift>(gifts);
        var drawn = new List<Gift>();
        while (drawn.Count < draws && new WeightedCollection<Gift> { Collection = left }.GetRandomWeightedItem(out int index) is { } gift)
        {
            drawn.Add(gift);
            left.RemoveAt(index);
        }
        return drawn;
    }
}
