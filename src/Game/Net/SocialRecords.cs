namespace Hopreel.Game.Net;

// Players, clans and letters as the game server describes them. What it leaves out stays as it is here.

/// <summary>The game server's lists, by their numbers.</summary>
public enum ListType
{
    PersonalRankMonthGlobal, PersonalRankMonthCountry, ClanRankMonthGlobal, ClanRankMonthCountry, Friends, Following, Fans, PersonalRankWeekGlobal,
    ClanRankWeekGlobal, ClanMember, ClanTournament, ClanTournamentMember, StarTournamentPlayer, ClanRecommended, ClanSearching, PlayerSearching,
}

public enum RemoteTriggerType { None, EnrollStarTour, EnrollClanTour, CheckStarTour, CheckClanTour, ClaimStarTour, ClaimClanTour }

/// <summary>What a player is known by, in his profile and in every list.</summary>
public class FriendInfoS
{
    public string usertag = "", nick = "", avatar = "";
    public int level;
    public long totalscore, totalstars;
    public int livesdonated, livesreceived;

    /// <summary>0 for who has not signed in to the social network.</summary>
    public long facebookid;

    public string fbavatarurl = "", clantag = "", clanname = "", clanbadge = "";
    public int clanlevel;

    /// <summary>Above 0 while he plays.</summary>
    public long online;

    /// <summary>When he bought the season pass, in milliseconds.</summary>
    public long battlepass;
}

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
}

/// <summary>In the order of their ranks.</summary>
public sealed class FriendList
{
    public List<FriendInfoS> arrfriendinfo = [];
}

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
}

/// <inheritdoc cref="FriendList"/>
public sealed class ClanList
{
    public List<ClanInfoS> arrclaninfo = [];
}

/// <summary>Pairs such as "usertag@;MAPLE", joined by "@@".</summary>
public sealed class ClanChatMsgS
{
    /// <summary>No two messages have the same.</summary>
    public string timestamp = "";

    public string msgcontent = "";
}

public sealed class ClanChat
{
    public List<ClanChatMsgS> arrclanchatmsg = [];
}

/// <summary>How a tournament stands for the player, or for his clan.</summary>
public sealed class RemoteTriggerS
{
    public RemoteTriggerType triggertype;

    /// <summary>Takes part; after a claim, whether there is a reward.</summary>
    public bool tagbool;

    public SocialEventState tagint;

    /// <summary>When this state ends, in seconds.</summary>
    public long taglong;

    /// <summary>Ends in "_" and the rank, from 0 on.</summary>
    public string tagstring = "";
}

public sealed class MailObjectS
{
    public int id;
    public string from = "", to = "", subject = "", body = "";
    public List<MailAttachments> attachments = [];
    public int msgtype, isaccepted;
    public string timecreate = "";

    /// <summary>Who wrote: "friendlist" a friend, "tavclan" a clan member, "admin" the fair.</summary>
    public string socialref = "";
}

public sealed class MailAttachments
{
    public string type = "", amount = "";
}

/// <summary>To whom the player has sent a life, and when, in seconds.</summary>
public sealed class LifeSent
{
    public string to = "", unixtime = "";
}

public sealed class InviteClaim
{
    /// <summary>10001 there is no such player, 10002 the player was invited already; anything else is welcome.</summary>
    public int code;
}
