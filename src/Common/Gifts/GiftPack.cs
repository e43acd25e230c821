namespace Hopreel.Common.Gifts;

/// <summary>Gifts that go together, by name in content/settings/GiftPacks.json. All are given, or some, drawn by weight.</summary>
public sealed class GiftPack
{
    public List<Gift> gifts = [];

    static readonly PerRun<Action<GiftPack, List<PendingReward>>?> given = new(() => null);

    /// <summary>So many are drawn, none twice; 0 gives all.</summary>
    public int draws;

    /// <summary>The box that it comes in: a skin of the rigs "giftbox" or "chest"; "" for none.</summary>
    public string box = "giftbox_0";

    /// <summary>The key of what is said beside its gifts; "" for nothing.</summary>
    public string text = "";

    /// <summary>Its name in the settings, or where it comes from; "" for one that stands elsewhere.</summary>
    public string Name { get; internal set; } = "";

    /// <summary>A pack was given, and what came out.</summary>
    public static event Action<GiftPack, List<PendingReward>> Given
    {
        add => given.Value += value;
        remove => given.Value -= value;
    }

    /// <summary>A box of that look.</summary>
    public static Skeleton CreateBox(string look)
    {
        var box = new Skeleton(look.StartsWith("chest") ? "chest" : "giftbox");
        box.Player.Skin = look.Replace("chest_", "");
        return box;
    }

    /// <summary>An empty one, with a line in the log, when there is none of that name.</summary>
    public static GiftPack Of(string name)
    {
        if (Find(name) is { } pack) return pack;
        App.Log.Error($"no gift pack \"{name}\"");
        return new();
    }

    /// <summary>The pack of that name, if there is one. Newer content may bring it anew.</summary>
    public static GiftPack? Find(string name)
    {
        var pack = ResourceManager.GetNewestSettings<Dictionary<string, GiftPack>>("GiftPacks").GetValueOrDefault(name);
        // Of what a newer one holds this game may know nothing.
        if (pack is not { gifts.Count: > 0 }) pack = ResourceManager.GetSettings<Dictionary<string, GiftPack>>("GiftPacks").GetValueOrDefault(name) ?? pack;
        if (pack != null) pack.Name = name;
        return pack;
    }

    /// <summary>Gives it: what comes out this time is the player's from now on. Let it fly to him when he has seen it.</summary>
    public List<PendingReward> Owe()
    {
        List<PendingReward> rewards = [.. Draw().Select(gift => gift.Owe())];
        given.Value.Raise(this, rewards);
        return rewards;
    }

    /// <summary>What it gives this time.</summary>
    public List<Gift> Draw()
    {
        if (draws == 0) return [.. gifts];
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
