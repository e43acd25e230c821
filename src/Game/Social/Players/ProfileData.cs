namespace Hopreel.Game.Social.Players;

/// <summary>
/// Part of the save: the profile and clan that the game server last sent, and data that only the game has, such as the coins held back for a new clan.
/// </summary>
public sealed class ProfileData : BaseData
{
    public UserProfileS? profile;
    public ClanInfoS? clan;

    /// <summary>Whether the player has become the leader of their clan, because its founder has left, and has not been told yet.</summary>
    public bool hasInherited;

    /// <summary>The face that the player has chosen. The game server reads it from the save and shows it to others.</summary>
    public string avatar = "";

    /// <summary>Occasions at which the player has given a name or postponed it, such as "Clan". They are not asked again there.</summary>
    public List<string> askedForName = [];

    /// <summary>
    /// Tags of the players who were ahead in the month's ranking when the game last showed the player how they climb in it, or later. Only these can be passed.
    /// </summary>
    public List<string> ahead = [];

    /// <summary>
    /// Unix time, by the game server's clock, at which the game last showed the player how they climb in the ranking, or first looked whether they do in a new
    /// month.
    /// </summary>
    public long climbedAt;

    /// <summary>
    /// Names of the clans that the player is trying to found. If no answer comes, the player may try again
    /// with another name, and either attempt may have succeeded.
    /// </summary>
    public List<string> foundings = [];

    /// <summary>Coins held back as the price of the new clan. The player gets them back if it was not founded.</summary>
    public int deposit;
}
