using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;
using Hopreel.Common.Gifts;

namespace Hopreel.Game.Net;

/// <summary>
/// A gift from the game server to the player. The server repeats the gift in every answer until the game reports that the save contains it, so no gift is
/// lost.
/// </summary>
public sealed class Grant
{
    /// <summary>Later gifts have higher numbers.</summary>
    public long number;

    /// <summary>Where the gift comes from, such as "mail".</summary>
    public string source = "";

    /// <summary>Tag of the other player to whom the player owes the gift. Empty if there is none.</summary>
    public string giver = "";

    /// <summary>Name of the player with the tag <see cref="giver"/>.</summary>
    public string nick = "";

    [JsonInclude]
    string pack = "";

    [JsonInclude]
    JsonArray gifts = [];

    /// <summary>Whether the gift came with a letter from somebody at the fair (the map), not from another player.</summary>
    public bool IsLetter => source == "mail" && pack == "";

    public override string ToString() => pack != "" ? pack : gifts.ToJsonString();

    /// <summary>
    /// Returns the gift's content: a pack from the settings, or a list that came with the gift. Null if this build and its bundles do not know the content.
    /// </summary>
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
