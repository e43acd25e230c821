namespace Hopreel.Server.Requests;

/// <summary>An amount of one kind of goods. Id is a name from the game's GiftPacks.json.</summary>
sealed record Gift(string Id, int Amount);
