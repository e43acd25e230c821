namespace Hopreel.Server.Requests;

/// <summary>An amount of one kind of goods. Id is a name from the game's GiftPacks.json. A missing amount means 1, as in the game's own settings.</summary>
sealed record Gift(string Id, int Amount = 1);
