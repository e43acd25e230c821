namespace Hopreel.Game.Social.Players;

/// <summary>What the player is to write.</summary>
/// <param name="Text">Stands above the line, in his language.</param>
/// <param name="CharacterLimit">How much fits.</param>
/// <param name="InitialValue">What stands there at first.</param>
/// <param name="CanWait">He may put it off.</param>
public sealed record UserInputPopupParameters(string Text, int CharacterLimit, string InitialValue = "", bool CanWait = false);
