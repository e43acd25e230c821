namespace Hopreel.Server.Calls;

/// <summary>So much of something, under the names of the game's GiftPacks.json.</summary>
sealed record Gift(string Id, int Amount);
