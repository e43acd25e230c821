using System.Text.Json;

namespace Hopreel.Game.Shop.Offers;

/// <summary>The game server's list of offers, and the groups of players that the offers refer to.</summary>
public sealed class OfferList
{
    public List<OfferSegment> segments = [];

    /// <summary>
    /// The offers as unparsed JSON. Each is parsed separately, so that an offer that this build cannot read does not affect the offers before it.
    /// </summary>
    public List<JsonElement> list = [];
}
