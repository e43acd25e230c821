using Hopreel.Common.Gifts;

namespace Hopreel.Game.Social.Players;

/// <summary>An entry of a ranking.</summary>
/// <param name="Place">Rank, counted from 0; −1 if the list is not a ranking.</param>
/// <param name="Prize">The prize for this rank. Null if there is none.</param>
/// <param name="ScoreIcon">Icon for the unit of the score; "" if the score is in points.</param>
public readonly record struct Ranked<T>(int Place, T Participant, GiftPack? Prize = null, string ScoreIcon = "");
