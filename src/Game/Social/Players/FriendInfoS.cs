namespace Hopreel.Game.Social.Players;

/// <summary>What a player is known by, in his profile and in every list.</summary>
public class FriendInfoS
{
    public string usertag = "", nick = "";

    /// <summary>Which of the <see cref="Faces"/> he has chosen; empty for that of his tag.</summary>
    public string avatar = "";

    public int level;
    public long totalscore, totalstars;
    public int livesdonated, livesreceived;

    /// <summary>0 for who has not signed in to the social network.</summary>
    public long facebookid;

    public string fbavatarurl = "", clantag = "", clanname = "", clanbadge = "";
    public int clanlevel;

    /// <summary>Above 0 while he plays.</summary>
    public long online;

    /// <summary>1 for a friend of the player's, 2 for who has the player among his own, and 3 for both.</summary>
    public int relations;

    public bool IsFriend
    {
        get => (relations & 1) != 0;
        set => relations = value ? relations | 1 : relations & ~1;
    }

    /// <summary>Only then does the player's call for a life reach him.</summary>
    public bool HearsPlayer => (relations & 2) != 0;

    /// <summary>When he bought the season pass, in milliseconds.</summary>
    public long battlepass;

    public bool HasName => Name != "";

    /// <summary>What he is called here. The player himself reads "You" until he has a name.</summary>
    public string Called => IsMe && !HasName ? Language.Get("Player.You") : CalledByOthers;

    /// <summary>What he is called in the words of others, and on what they get to see.</summary>
    public string CalledByOthers => KitName.Called(Name, usertag);

    /// <summary>He is the player himself.</summary>
    public bool IsMe => usertag == AppUtils.GetUserTag();

    /// <summary>He has this season's pass.</summary>
    public bool HasPass => DateTimeUtils.IsValidThisMonthMills(battlepass);

    // A list may have come before the server heard of the player's new name.
    string Name => KitName.Plain(IsMe && OwnProfile.Instance is { } own ? own.Profile.nick : nick);
}
