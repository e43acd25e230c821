namespace Hopreel.Game.Social.Players;

/// <summary>All that a player shows of himself.</summary>
public sealed class UserProfileS : FriendInfoS
{
    public int totalattempts, totalwins, tristarwins;

    /// <summary>An <see cref="ISOCountryCode"/>.</summary>
    public int country = (int)ISOCountryCode.XX;

    public int leaguelevel, bestlglevel;
    public long leaguescore, bestlgscore;

    /// <summary>Ranks begin at 0; −1 is none.</summary>
    public int startourrank = -1, beststrank = -1;

    public int startourscore, beststscore;

    /// <summary>The clan that has sent him away last. Others do not hear of it.</summary>
    public string sentfrom = "";

    /// <summary>When he may come back there, in seconds; 0 if the server does not say.</summary>
    public long sentuntil;
}
