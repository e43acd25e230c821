namespace Hopreel.Game.Social.Players;

/// <summary>What others knew of the player when the game server told it last.</summary>
public sealed class ProfileData : BaseData
{
    public UserProfileS? profile;
    public ClanInfoS? clan;

    /// <summary>He leads his clan since its founder has left, and has not heard of it yet.</summary>
    public bool hasInherited;

    /// <summary>The face that he has chosen. The game server reads it here, and shows it to others.</summary>
    public string avatar = "";

    /// <summary>Where he was asked for a name, such as "Clan", and gave one or put it off.</summary>
    public List<string> askedForName = [];

    /// <summary>His score of the month when he last saw himself climb, and when that was, in seconds.</summary>
    public long climbedTo, climbedAt;

    /// <summary>
    /// What the clan is called that he is founding. Whoever hears nothing and tries again may choose another name, and either may be the one
    /// that counted.
    /// </summary>
    public List<string> foundings = [];

    /// <summary>Its price, which he gets back unless it stands.</summary>
    public int deposit;
}
