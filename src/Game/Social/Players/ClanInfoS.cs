namespace Hopreel.Game.Social.Players;

/// <summary>A clan, as shown in its own window and in every list.</summary>
public sealed class ClanInfoS
{
    public string clantag = "",
        name = "",
        desc = "";

    /// <summary>Three numbers: camp_ground_emblem.</summary>
    public string badge = "";

    public int requiredlevel;

    /// <summary>0 open, 1 by invitation, 2 closed, 3 full.</summary>
    public int status;

    /// <summary>An <see cref="ISOCountryCode"/>.</summary>
    public int location = (int)ISOCountryCode.XX;

    public string foundertag = "";
    public int score,
        level,
        totalhelps,
        weeklyhelps,
        member,
        seasoncore;

    /// <summary>Best rank in a clan tournament, counted from 0; −1 for none.</summary>
    public int bestctrank = -1;

    public int bestctscore;

    /// <summary>When the player may join again after being removed from the clan, in seconds since 1970.</summary>
    public long awayuntil;

    /// <summary>
    /// Tag and name of the member who will lead the clan if the player, who leads it now, leaves. Both are
    /// empty if the clan has no other real players: simulated members then keep it for the player.
    /// </summary>
    public string heirtag = "",
        heirnick = "";

    /// <summary>Whether this is the player's own clan.</summary>
    public bool IsMine => clantag == OwnProfile.Instance!.Profile.clantag;
}
