using Hopreel.Common.Gifts;

namespace Hopreel.Game.Seasonal.Tournaments;

/// <summary>What a round brings, by places: content/settings/TournamentPrizes.json. The game server gives it by the same file.</summary>
public sealed class TournamentPrizes
{
    public string[] players = [], clans = [], members = [];

    public static TournamentPrizes Current => ResourceManager.GetSettings<TournamentPrizes>();

    /// <param name="place">The first is 0. Null from the place on where there are no more prizes.</param>
    public static GiftPack? Of(string[] prizes, int place) => place < prizes.Length ? GiftPack.Of(prizes[place]) : null;
}
