namespace Hopreel.Common.Gifts;

/// <summary>A set of gifts that the player gets at once: all of them, or some, drawn by weight. content/settings/GiftPacks.json lists them by name.</summary>
public sealed class GiftPack
{
    public List<Gift> gifts = [];

    static readonly PerRun<Action<GiftPack, List<PendingReward>>?> given = new(() => null);

    /// <summary>How many of the gifts are drawn, none of them twice. 0 gives all.</summary>
    public int draws;

    /// <summary>The box that the gifts come in: a skin of the rig "giftbox", or "chest_" and a skin of the rig "chest". Empty for no box.</summary>
    public string box = "giftbox_0";

    /// <summary>Key of the text shown with the gifts; empty for none.</summary>
    public string text = "";

    /// <summary>The pack's name in the settings, or the key of the letter that it came with. Empty for packs from other sources.</summary>
    public string Name { get; internal set; } = "";

    /// <summary>Raised when a pack has been given, with the rewards that the player gets from it.</summary>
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
        // This build may know none of the goods in a downloaded pack. Then the pack that ships with the game is used.
        if (pack is not { gifts.Count: > 0 })
            pack = ResourceManager.GetSettings<Dictionary<string, GiftPack>>("GiftPacks").GetValueOrDefault(name) ?? pack;
        if (pack != null)
            pack.Name = name;
        return pack;
    }

    /// <summary>
    /// Draws the gifts and records in the save that the player is owed them. Pass the results to <c>UIAnimationAssistant.Fly</c> when the player has
    /// seen them.
    /// </summary>
    public List<PendingReward> RecordAsPending()
    {
        List<PendingReward> rewards = [.. Draw().Select(gift => gift.RecordAsPending())];
        given.Value.Raise(this, rewards);
        return rewards;
    }

    /// <summary>Returns all gifts of the pack, or a new random draw if the pack gives only some.</summary>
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
