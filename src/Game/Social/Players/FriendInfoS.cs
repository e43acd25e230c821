namespace Hopreel.Game.Social.Players;

/// <summary>A player, as shown in profiles and in every list. It may be the local player, who plays on this computer.</summary>
public class FriendInfoS
{
    public string usertag = "",
        nick = "";

    /// <summary>Which of the <see cref="Faces"/> this player has chosen. If empty, their tag decides.</summary>
    public string avatar = "";

    public int level;
    public long totalscore,
        totalstars;
    public int livesdonated,
        livesreceived;

    /// <summary>Id in the social network. Always 0, because the game server does not reveal it to other players.</summary>
    public long facebookid;

    public string fbavatarurl = "",
        clantag = "",
        clanname = "",
        clanbadge = "";
    public int clanlevel;

    /// <summary>Above 0 if this player is playing, or was a few minutes ago.</summary>
    public long online;

    /// <summary>1: the local player has this player as a friend. 2: this player has the local player as a friend. 3: both.</summary>
    public int relations;

    public bool IsFriend
    {
        get => (relations & 1) != 0;
        set => relations = value ? relations | 1 : relations & ~1;
    }

    /// <summary>Whether this player has the local player as a friend. Only then do they receive the local player's requests for lives.</summary>
    public bool HasMeAsFriend => (relations & 2) != 0;

    /// <summary>Unix time, in milliseconds, at which this player last had the season pass. 0 if they never had it.</summary>
    public long battlepass;

    public bool HasName => Name != "";

    /// <summary>The name to show. The local player is called "You" until they have a name.</summary>
    public string DisplayName => IsMe && !HasName ? Language.Get("Player.You") : PublicName;

    /// <summary>The name to use in what others say or see, such as chat messages and shared pictures.</summary>
    public string PublicName => KitName.GetDisplayName(Name, usertag);

    /// <summary>Whether this is the local player.</summary>
    public bool IsMe => usertag == AppUtils.GetUserTag();

    /// <summary>Whether this player has this month's season pass.</summary>
    public bool HasPass => DateTimeUtils.IsValidThisMonthMills(battlepass);

    // The local player's name comes from their own profile, because the server may have sent this record before it knew a new name.
    string Name => KitName.Sanitize(IsMe && OwnProfile.Instance is { } own ? own.Profile.nick : nick);
}
