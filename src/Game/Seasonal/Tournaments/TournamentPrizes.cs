using Hopreel.Common.Gifts;

namespace Hopreel.Game.Seasonal.Tournaments;

/// <summary>The prizes of a round by place: content/settings/TournamentPrizes.json. The game server reads the same file.</summary>
public sealed class TournamentPrizes
{
    public string[] players = [],
        clans = [],
        members = [];

    public static TournamentPrizes Current => ResourceManager.GetNewestSettings<TournamentPrizes>();

    /// <param name="place">The first place is 0. Returns null for places without a prize.</param>
    public static GiftPack? GetPrize(string[] prizes, int place) => place < prizes.Length ? GiftPack.Of(prizes[place]) : null;
}
