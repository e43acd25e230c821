namespace Hopreel.Common.Core.State;

/// <summary>A system notification that invites the player to come back to the game.</summary>
/// <param name="Name">The first part of the keys of the notification's texts, which are NAME.Title and NAME.Text.</param>
/// <param name="Time">When to show it, in the player's local time.</param>
/// <param name="Icon">The name of a picture in art/icons.</param>
/// <param name="Window">The name of the window that opens when the player comes back; empty for none.</param>
public sealed record LocalNotification(string Name, DateTime Time, string Icon, string Window = "");
