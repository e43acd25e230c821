using Hopreel.Game.Net;
using Hopreel.Game.Social.Network;
using Hopreel.Phone;

namespace Hopreel.Game.Social.Players;

/// <summary>
/// The local player, as others see them: their profile and their clan. Takes over what any answer of
/// the game server says about these, and keeps it in the save, so that it is known offline, too.
/// </summary>
public sealed class OwnProfile : SceneSingleton<OwnProfile>
{
    int lastRequest;

    /// <summary>
    /// Answers to requests with lower numbers are out of date. When an answer names another clan, this becomes
    /// true for all requests sent so far, because the server may have answered them before the change.
    /// </summary>
    int newestAnswer;

    /// <summary>The player's name, as the server last gave it.</summary>
    string nickOnServer = "";

    string lastSaved = "";

    /// <summary>Raised when the profile, the clan or the friends have changed.</summary>
    public event Action? Changed;

    /// <summary>Before the server has answered, it contains what is known locally.</summary>
    public UserProfileS Profile =>
        IsMe(Data.profile)
            ? Data.profile!
            : new()
            {
                usertag = AppUtils.GetUserTag(),
                nick = Nick,
                level = GameController.Instance!.Level,
                country = (int)StorageController.User.Country,
            };

    /// <summary>Null if the player has no clan, and for a moment after they have joined one.</summary>
    public ClanInfoS? Clan => Data.clan is { clantag: not "" } clan && clan.clantag == Profile.clantag ? clan : null;

    /// <summary>The clan that has removed the player. Null if there is none, or if the player has been told.</summary>
    public ClanInfoS? RemovedFromClan =>
        Data.clan is { clantag: not "" } clan && Profile is { clantag: "", sentfrom: var from } && clan.clantag == from ? clan : null;

    /// <summary>Which of the <see cref="Faces"/> the player has chosen. Lists from the server may still name an older one.</summary>
    public string Avatar => Data.avatar;

    static ProfileData Data => StorageController.Part<ProfileData>();

    static string Nick => GameController.Instance!.GetUserInput(GameController.UserInputNick) ?? "";

    /// <summary>Changes the player's name. If the server cannot be reached, it gets the name after the next login.</summary>
    public GameServerRequest<UserProfileS> Rename(string nick)
    {
        GameController.Instance!.SetUserInput(GameController.UserInputNick, nick);
        if (Data.profile != null)
            Data.profile.nick = nick;
        Changed.Raise();
        return GameServer.Instance!.SaveUserNick(nick);
    }

    /// <summary>Changes the player's face to another of the <see cref="Faces"/>. Others see it once the server has received the save.</summary>
    public void SetAvatar(string avatar)
    {
        Data.avatar = avatar;
        StorageController.Progress.Deeds++;
        StorageController.Instance!.SaveAll();
        Changed.Raise();
    }

    /// <summary>Takes over what the answer says about the player.</summary>
    internal GameServerRequest<UserProfileS> UpdateFrom(GameServerRequest<UserProfileS> request)
    {
        int number = ++lastRequest;
        return request.OnSuccess(profile =>
        {
            if (!IsMe(profile))
                return;
            if (number < newestAnswer)
            {
                // A late answer may still name a clan that the player has left, or be the first to name a new one. Only the server knows which.
                GameServer.Instance!.RequestUserProfile(profile.usertag);
                return;
            }
            newestAnswer = profile.clantag == Profile.clantag ? number : ++lastRequest;
            nickOnServer = profile.nick;
            // The player was removed before the game knew the clan's details.
            if (Clan == null && Profile is { clantag: not "" } before && profile is { clantag: "" } && profile.sentfrom == before.clantag)
                Data.clan = new() { clantag = before.clantag, name = before.clanname };
            // The name that the player has chosen here counts, even if the server does not know it yet.
            if (Nick != "")
                profile.nick = Nick;
            Data.profile = profile;
            SaveIfChanged();
            if (profile.clantag != "")
                GameServer.Instance!.RequestClanInfo(profile.clantag);
        });
    }

    /// <summary>Takes over what the answer says about the player's clan.</summary>
    /// <param name="isJustFounded">
    /// True if the clan may be one that the player has just founded. Otherwise, a clan that is not the player's current one is ignored: they may have left it.
    /// </param>
    internal GameServerRequest<ClanInfoS> UpdateFrom(GameServerRequest<ClanInfoS> request, bool isJustFounded = false)
    {
        int number = ++lastRequest;
        return request.OnSuccess(clan =>
        {
            var profile = Profile;
            bool isNew = clan.clantag != profile.clantag;
            if (clan.clantag == "" || (isNew && !isJustFounded))
                return;
            if (isNew && number < newestAnswer)
            {
                // A late answer may be about a clan that the player has founded and left again.
                GameServer.Instance!.RequestUserProfile(profile.usertag);
                return;
            }
            if (isNew)
                newestAnswer = ++lastRequest;
            Data.hasInherited |= Clan is { } before && before.foundertag != clan.foundertag && clan.foundertag == profile.usertag;
            (profile.clantag, profile.clanname, profile.clanbadge, profile.clanlevel) = (clan.clantag, clan.name, clan.badge, clan.level);
            (Data.profile, Data.clan) = (profile, clan);
            SaveIfChanged();
        });
    }

    protected override void OnStart()
    {
        GameServer.Instance!.LoggedIn += () => Run(SynchroniseProfile());
        // The server learns the level from the next save, and does not report it back by itself.
        GameController.Instance!.LevelReached += level =>
        {
            if (Data.profile != null)
                Data.profile.level = level;
            Changed.Raise();
        };
    }

    static bool IsMe(UserProfileS? profile) => profile is { usertag: not "" } && profile.usertag == AppUtils.GetUserTag();

    // The server may not know the name: it was unreachable when the player chose it, or has lost it. And
    // friends from the social network may have started to play.
    IEnumerator<Wait> SynchroniseProfile()
    {
        var asking = GameServer.Instance!.RequestUserProfile(AppUtils.GetUserTag());
        yield return Wait.For(asking);
        if (asking.Result != null && Nick is not "" and var nick && nick != nickOnServer)
            GameServer.Instance!.SaveUserNick(nick);
        if (GameServer.SignedInUser != null && Device.SocialNetwork.Friends is { Count: > 0 } friends)
            GameServer.Instance!.PostMyFacebookFriendsInfoToServer(friends);
    }

    // Some features ask again and again, and usually nothing has changed.
    void SaveIfChanged()
    {
        string now = FieldJson.Write(Data);
        if (now != lastSaved)
            StorageController.Instance!.SaveAll();
        lastSaved = now;
        Changed.Raise();
    }
}
