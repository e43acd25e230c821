using System.Text.Json;

namespace Hopreel.Game.Shop.Offers;

/// <summary>The game server's list of offers, and the groups of players that the offers refer to.</summary>
public sealed class OfferList
{
    public List<OfferSegment> segments = [];

    /// <summary>Not parsed yet. Each offer is parsed on its own, so that one that this build cannot read does not affect those before it.</summary>
    public List<JsonElement> list = [];
}
