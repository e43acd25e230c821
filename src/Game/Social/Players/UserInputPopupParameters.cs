namespace Hopreel.Game.Social.Players;

/// <summary>What the player is asked to type.</summary>
/// <param name="Text">The question, in the player's language.</param>
/// <param name="CharacterLimit">Maximum number of characters.</param>
/// <param name="InitialValue">Text in the field at the beginning.</param>
/// <param name="CanPostpone">Whether the player can postpone the answer.</param>
public sealed record UserInputPopupParameters(string Text, int CharacterLimit, string InitialValue = "", bool CanPostpone = false);
