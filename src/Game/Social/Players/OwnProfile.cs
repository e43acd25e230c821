using Hopreel.Game.Net;
using Hopreel.Game.Social.Network;
using Hopreel.Phone;

namespace Hopreel.Game.Social.Players;

/// <summary>
/// Who the player is to others: his profile and his clan. Whatever the game server says of them is heard here, whoever asked,
/// and the save keeps it, so one knows it offline too.
/// </summary>
public sealed class OwnProfile : SceneSingleton<OwnProfile>
{
    int asked;

    /// <summary>The number of the newest answer. With another clan, all that was asked until then is older: the server may have answered it before.</summary>
    int heard;

    /// <summary>What the server last called him.</summary>
    string nickThere = "";

    string kept = "";

    /// <summary>Raised when there is news of either, also of his friends.</summary>
    public event Action? Changed;

    /// <summary>Before the server has told anything, it says what is known here.</summary>
    public UserProfileS Profile => IsMe(Data.profile) ? Data.profile! : new()
    {
        usertag = AppUtils.GetUserTag(), nick = Nick, level = GameController.Instance!.Level, country = (int)StorageController.User.Country,
    };

    /// <summary>Null without one, and for a moment after joining one.</summary>
    public ClanInfoS? Clan => Data.clan is { clantag: not "" } clan && clan.clantag == Profile.clantag ? clan : null;

    /// <summary>The clan that has sent him away. Null if none has, or he has heard of it.</summary>
    public ClanInfoS? SentAwayFrom => Data.clan is { clantag: not "" } clan && Profile is { clantag: "", sentfrom: var from } && clan.clantag == from ? clan : null;

    /// <summary>Which of the <see cref="Faces"/> he has chosen. What lists say of it may be older.</summary>
    public string Avatar => Data.avatar;

    static ProfileData Data => StorageController.Part<ProfileData>();

    static string Nick => GameController.Instance!.GetUserInput(GameController.UserInputNick) ?? "";

    /// <summary>Gives the player a name. If the server cannot be reached, it hears of it after the next login.</summary>
    public GameServerRequest<UserProfileS> Rename(string nick)
    {
        GameController.Instance!.SetUserInput(GameController.UserInputNick, nick);
        if (Data.profile != null) Data.profile.nick = nick;
        Changed.Raise();
        return GameServer.Instance!.SaveUserNick(nick);
    }

    /// <summary>Gives the player another of the <see cref="Faces"/>. Others see it once the server has his save.</summary>
    public void Wear(string avatar)
    {
        Data.avatar = avatar;
        StorageController.Progress.Deeds++;
        StorageController.Instance!.SaveAll();
        Changed.Raise();
    }

    /// <summary>Hears what the answer says of the player.</summary>
    internal GameServerRequest<UserProfileS> Hear(GameServerRequest<UserProfileS> question)
    {
        int number = ++asked;
        return question.Tell(profile =>
        {
            if (!IsMe(profile)) return;
            if (number < heard)
            {
                // One that comes late may still name the clan that he has left, or be the first to know. The server says which.
                GameServer.Instance!.RequestUserProfile(profile.usertag);
                return;
            }
            heard = profile.clantag == Profile.clantag ? number : ++asked;
            nickThere = profile.nick;
            // It has sent him away before he knew more of it.
            if (Clan == null && Profile is { clantag: not "" } before && profile is { clantag: "" } && profile.sentfrom == before.clantag)
                Data.clan = new() { clantag = before.clantag, name = before.clanname };
            // What he has called himself here counts, also while the server has not heard of it.
            if (Nick != "") profile.nick = Nick;
            Data.profile = profile;
            Keep();
            if (profile.clantag != "") GameServer.Instance!.RequestClanInfo(profile.clantag);
        });
    }

    /// <summary>Hears what the answer says of his clan.</summary>
    /// <param name="founds">It may be one that he has just founded. Any other that he has once founded he may have left.</param>
    internal GameServerRequest<ClanInfoS> Hear(GameServerRequest<ClanInfoS> question, bool founds = false)
    {
        int number = ++asked;
        return question.Tell(clan =>
        {
            var profile = Profile;
            bool isNew = clan.clantag != profile.clantag;
            if (clan.clantag == "" || (isNew && !founds)) return;
            if (isNew && number < heard)
            {
                // One that comes late may be the clan that he has founded and left.
                GameServer.Instance!.RequestUserProfile(profile.usertag);
                return;
            }
            if (isNew) heard = ++asked;
            Data.hasInherited |= Clan is { } before && before.foundertag != clan.foundertag && clan.foundertag == profile.usertag;
            (profile.clantag, profile.clanname, profile.clanbadge, profile.clanlevel) = (clan.clantag, clan.name, clan.badge, clan.level);
            (Data.profile, Data.clan) = (profile, clan);
            Keep();
        });
    }

    protected override void OnStart()
    {
        GameServer.Instance!.LoggedIn += () => Run(Introduce());
        // The server reads it in the save and tells it when it is asked.
        GameController.Instance!.LevelReached += level =>
        {
            if (Data.profile != null) Data.profile.level = level;
            Changed.Raise();
        };
    }

    static bool IsMe(UserProfileS? profile) => profile is { usertag: not "" } && profile.usertag == AppUtils.GetUserTag();

    // The name may have been given while the server was away, or the server may have lost it. Friends from elsewhere may have come to play.
    IEnumerator<Wait> Introduce()
    {
        var asking = GameServer.Instance!.RequestUserProfile(AppUtils.GetUserTag());
        yield return Wait.For(asking);
        if (asking.Result != null && Nick is not "" and var nick && nick != nickThere) GameServer.Instance!.SaveUserNick(nick);
        if (GameServer.Guest != null && Device.SocialNetwork.Friends is { Count: > 0 } friends) GameServer.Instance!.PostMyFacebookFriendsInfoToServer(friends);
    }

    // Some ask again and again, and mostly there is nothing new to save.
    void Keep()
    {
        string now = FieldJson.Write(Data);
        if (now != kept) StorageController.Instance!.SaveAll();
        kept = now;
        Changed.Raise();
    }
}
