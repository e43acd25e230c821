using System.Text.Json;

namespace Hopreel.Game.Shop.Offers;

/// <summary>What the game server says is on offer, and the groups of players that it speaks of.</summary>
public sealed class OfferList
{
    public List<OfferSegment> segments = [];

    /// <summary>Each is read on its own.</summary>
    public List<JsonElement> list = [];
}
