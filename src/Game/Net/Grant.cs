using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;
using Hopreel.Common.Gifts;

namespace Hopreel.Game.Net;

/// <summary>
/// Something that the game server gives the player. It is told with every answer until a save has come that knows its number, so that
/// nothing gets lost on the way.
/// </summary>
public sealed class Grant
{
    /// <summary>Later ones have higher numbers.</summary>
    public long number;

    /// <summary>Where it comes from, such as "mail".</summary>
    public string source = "";

    /// <summary>The tag of another player who has brought it, if anybody, and what he is called.</summary>
    public string giver = "", nick = "";

    [JsonInclude] string pack = "";
    [JsonInclude] JsonArray gifts = [];

    /// <summary>What came with a letter from the fair, unlike what players send each other.</summary>
    public bool IsLetter => source == "mail" && pack == "";

    /// <summary>What it holds: a pack of the settings, or gifts of its own. Null for what a later build or bundle brings.</summary>
    public GiftPack? FindPack()
    {
        if (pack != "") return GiftPack.Find(pack);
        try { return new() { Name = source, gifts = FieldJson.Read<List<Gift>>(gifts.ToJsonString()) }; }
        catch (JsonException) { return null; }
    }
}
