namespace Hopreel.Game.Social.Players;

/// <summary>A clan, as shown in its own window and in every list.</summary>
public sealed class ClanInfoS
{
    public string clantag = "",
        name = "",
        desc = "";

    /// <summary>The clan's badge as three numbers, camp_ground_emblem, such as 0_1_1.</summary>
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
        member,
        seasoncore;

    /// <summary>
    /// Lives that members have given each other in the last seven days. Null in lists of clans, where <see cref="totalhelps"/> may be out of date.
    /// </summary>
    public int? weeklyhelps;

    /// <summary>Best rank in a clan tournament, counted from 0; −1 for none.</summary>
    public int bestctrank = -1;

    /// <summary>The most shields that the clan has collected in a tournament. 0 for none.</summary>
    public int bestctscore;

    /// <summary>The Unix time from which a player whom the clan has removed can join it again. 0 if no ban applies.</summary>
    public long awayuntil;

    /// <summary>
    /// Tag of the member who will lead the clan if the player leaves. Empty if the player does not lead the clan, or if it has no other real players:
    /// simulated members then keep it for the player.
    /// </summary>
    public string heirtag = "";

    /// <summary>Name of the member with the tag <see cref="heirtag"/>.</summary>
    public string heirnick = "";

    /// <summary>Whether this is the player's own clan.</summary>
    public bool IsMine => clantag == OwnProfile.Instance.Profile.clantag;
}
