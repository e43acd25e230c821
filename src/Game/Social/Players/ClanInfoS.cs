namespace Hopreel.Game.Social.Players;

/// <summary>What a clan is known by, in its own window and in every list.</summary>
public sealed class ClanInfoS
{
    public string clantag = "", name = "", desc = "";

    /// <summary>Three numbers: camp_background_icon.</summary>
    public string badge = "";

    public int requiredlevel;

    /// <summary>0 open, 1 by invitation, 2 closed, 3 full.</summary>
    public int status;

    /// <summary>An <see cref="ISOCountryCode"/>.</summary>
    public int location = (int)ISOCountryCode.XX;

    public string foundertag = "";
    public int score, level, totalhelps, weeklyhelps, member, seasoncore;

    /// <summary>−1 is none.</summary>
    public int bestctrank = -1;

    public int bestctscore;

    /// <summary>It has sent the player away, and takes him back after that time, in seconds.</summary>
    public long awayuntil;

    /// <summary>Who will lead it when the player leaves, who does now; empty if the others keep it for him.</summary>
    public string heirtag = "", heirnick = "";

    /// <summary>The player's own.</summary>
    public bool IsMine => clantag == OwnProfile.Instance!.Profile.clantag;
}
