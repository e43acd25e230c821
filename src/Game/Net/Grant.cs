using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;
using Hopreel.Common.Gifts;

namespace Hopreel.Game.Net;

/// <summary>
/// A gift from the game server to the player. The server repeats it in every answer until it has received a save with the gift's number, so no gift is lost.
/// </summary>
public sealed class Grant
{
    /// <summary>Later gifts have higher numbers.</summary>
    public long number;

    /// <summary>Where the gift comes from, such as "mail".</summary>
    public string source = "";

    /// <summary>Tag and name of the other player who has brought the gift; both are empty if nobody has.</summary>
    public string giver = "",
        nick = "";

    [JsonInclude]
    string pack = "";

    [JsonInclude]
    JsonArray gifts = [];

    /// <summary>Whether the gift came with a letter from the fair, not from another player.</summary>
    public bool IsLetter => source == "mail" && pack == "";

    /// <summary>Returns the gift's content: a pack from the settings, or a list of its own. Null if only a later build or bundle knows it.</summary>
    public GiftPack? FindPack()
    {
        if (pack != "")
            return GiftPack.Find(pack);
        try
        {
            return new() { Name = source, gifts = FieldJson.Read<List<Gift>>(gifts.ToJsonString()) };
        }
        catch (JsonException)
        {
            return null;
        }
    }
}
