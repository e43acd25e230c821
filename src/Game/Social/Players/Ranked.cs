using Hopreel.Common.Gifts;

namespace Hopreel.Game.Social.Players;

/// <summary>An entry of a ranking.</summary>
/// <param name="Place">Rank, counted from 0; −1 if the list is not a ranking.</param>
/// <param name="Prize">What is won with this rank, if anything.</param>
/// <param name="ScoreIcon">Icon of what the score counts; "" for points.</param>
public readonly record struct Ranked<T>(int Place, T Participant, GiftPack? Prize = null, string ScoreIcon = "");
