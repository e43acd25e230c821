namespace Hopreel.Game.Social.Players;

/// <summary>Everything that a player's profile shows.</summary>
public sealed class UserProfileS : FriendInfoS
{
    public int totalattempts,
        totalwins,
        tristarwins;

    /// <summary>An <see cref="ISOCountryCode"/>.</summary>
    public int country = (int)ISOCountryCode.XX;

    public int leaguelevel,
        bestlglevel;
    public long leaguescore,
        bestlgscore;

    /// <summary>Current or latest rank in the star tournament, counted from 0; −1 for none.</summary>
    public int startourrank = -1;

    /// <summary>Best rank so far in a star tournament, counted from 0; −1 for none.</summary>
    public int beststrank = -1;

    public int startourscore,
        beststscore;

    /// <summary>Tag of the clan that last removed this player. The server sends it only to the player themselves.</summary>
    public string sentfrom = "";

    /// <summary>The Unix time from which this player can join the clan <see cref="sentfrom"/> again. 0 if the server does not say.</summary>
    public long sentuntil;
}
