using Hopreel.Game.Net;
using Hopreel.Game.Social.Network;
using Hopreel.Phone;

namespace Hopreel.Game.Social.Players;

/// <summary>
/// The local player, as others see them: their profile and their clan. Updates both from the game server's answers, and keeps them in the save, so that they
/// are known offline, too.
/// </summary>
public sealed class OwnProfile : SceneSingleton<OwnProfile>
{
    int lastRequest;

    /// <summary>
    /// Answers to requests with a lower number than this are outdated. If an answer names another clan than before, all requests sent so far become outdated,
    /// because the server may have answered them before the player changed clans.
    /// </summary>
    int newestAnswer;

    /// <summary>Answers about the player's clan to requests with a lower number than this are outdated: members may have joined or left since.</summary>
    int newestClanAnswer;

    /// <summary>The player's name in the latest answer of the server.</summary>
    string nickOnServer = "";

    string lastSaved = "";

    /// <summary>Raised when the profile, the clan or the friends may have changed.</summary>
    public event Action? Changed;

    /// <summary>The player's profile. Until the server has answered, it contains only what the game knows itself.</summary>
    public UserProfileS Profile =>
        IsMe(Data.profile)
            ? Data.profile!
            : new()
            {
                usertag = AppUtils.GetUserTag(),
                nick = Nick,
                level = GameController.Instance.Level,
                country = (int)StorageController.User.Country,
            };

    /// <summary>The player's clan. Null if they have none, and for a moment after they have joined one.</summary>
    public ClanInfoS? Clan => Data.clan is { clantag: not "" } clan && clan.clantag == Profile.clantag ? clan : null;

    /// <summary>The clan that has removed the player. Null if there is none, or if the player has already read the message about it.</summary>
    public ClanInfoS? RemovedFromClan =>
        Data.clan is { clantag: not "" } clan && Profile is { clantag: "", sentfrom: var from } && clan.clantag == from ? clan : null;

    /// <summary>Which of the <see cref="Faces"/> the player has chosen. Lists from the server may still name an older one.</summary>
    public string Avatar => Data.avatar;

    static ProfileData Data => StorageController.Part<ProfileData>();

    static string Nick => GameController.Instance.GetUserInput(GameController.UserInputNick) ?? "";

    /// <summary>Changes the player's name. If the server cannot be reached, the new name is sent after the next login.</summary>
    public GameServerRequest<UserProfileS> Rename(string nick)
    {
        GameController.Instance.SetUserInput(GameController.UserInputNick, nick);
        if (Data.profile != null)
            Data.profile.nick = nick;
        Changed.Raise();
        return GameServer.Instance.SaveUserNick(nick);
    }

    /// <summary>Changes the player's face to another of the <see cref="Faces"/>. Others see it once the server has received the save.</summary>
    public void SetAvatar(string avatar)
    {
        Data.avatar = avatar;
        StorageController.Progress.Deeds++;
        StorageController.Instance.SaveAll();
        Changed.Raise();
    }

    /// <summary>Updates the player's profile from the answer to this request. Answers about other players are ignored.</summary>
    internal GameServerRequest<UserProfileS> UpdateFrom(GameServerRequest<UserProfileS> request)
    {
        int number = ++lastRequest;
        return request.OnSuccess(profile =>
        {
            if (!IsMe(profile))
                return;
            if (number < newestAnswer)
            {
                // A late answer is not used: it may name a clan that the player has left, or one that they have just joined. Only the server knows which, so
                // the profile is requested again.
                GameServer.Instance.RequestUserProfile(profile.usertag);
                return;
            }
            newestAnswer = profile.clantag == Profile.clantag ? number : ++lastRequest;
            nickOnServer = profile.nick;
            // If the player was removed before the game had loaded the clan, keeps the clan's name from the old profile, because the message about the removal
            // contains that name.
            if (Clan == null && Profile is { clantag: not "" } before && profile is { clantag: "" } && profile.sentfrom == before.clantag)
                Data.clan = new() { clantag = before.clantag, name = before.clanname };
            // Keeps the name that the player has chosen here, even if the server does not know it yet.
            if (Nick != "")
                profile.nick = Nick;
            Data.profile = profile;
            SaveIfChanged();
            if (profile.clantag != "")
                GameServer.Instance.RequestClanInfo(profile.clantag);
        });
    }

    /// <summary>Updates the player's clan from the answer to this request.</summary>
    /// <param name="isJustFounded">
    /// True if the clan may be one that the player has just founded. If false, the answer is used only if it is about the player's current clan,
    /// because they may have left any other clan since the request.
    /// </param>
    internal GameServerRequest<ClanInfoS> UpdateFrom(GameServerRequest<ClanInfoS> request, bool isJustFounded = false)
    {
        int number = ++lastRequest;
        return request.OnSuccess(clan =>
        {
            var profile = Profile;
            bool isNew = clan.clantag != profile.clantag;
            if (clan.clantag == "" || (isNew ? !isJustFounded : number < newestClanAnswer))
                return;
            if (isNew && number < newestAnswer)
            {
                // A late answer is not used, because the player may have founded this clan and left it again. The profile tells which clan they are in.
                GameServer.Instance.RequestUserProfile(profile.usertag);
                return;
            }
            if (isNew)
                newestAnswer = ++lastRequest;
            newestClanAnswer = number;
            Data.hasInherited = Clan is { } before && clan.foundertag == profile.usertag && (Data.hasInherited || before.foundertag != clan.foundertag);
            (profile.clantag, profile.clanname, profile.clanbadge, profile.clanlevel) = (clan.clantag, clan.name, clan.badge, clan.level);
            (Data.profile, Data.clan) = (profile, clan);
            SaveIfChanged();
        });
    }

    protected override void OnStart()
    {
        GameServer.Instance.LoggedIn += () => Run(SynchroniseProfile());
        // Updates the level here, because the server learns it only from the next save and does not report it back.
        GameController.Instance.LevelReached += level =>
        {
            if (Data.profile != null)
                Data.profile.level = level;
            Changed.Raise();
        };
    }

    static bool IsMe(UserProfileS? profile) => profile is { usertag: not "" } && profile.usertag == AppUtils.GetUserTag();

    // Sends the player's name if the server does not have it: the server may have been unreachable when the player chose the name, or may have lost it. Also
    // sends the player's friends in the social network, because some of them may have started to play.
    IEnumerator<Wait> SynchroniseProfile()
    {
        var asking = GameServer.Instance.RequestUserProfile(AppUtils.GetUserTag());
        yield return Wait.For(asking);
        if (asking.Result != null && Nick is not "" and var nick && nick != nickOnServer)
            GameServer.Instance.SaveUserNick(nick);
        if (GameServer.SignedInUser != null && Device.SocialNetwork.Friends is { Count: > 0 } friends)
            GameServer.Instance.PostMyFacebookFriendsInfoToServer(friends);
    }

    // Saves the game only if something has changed, because some features load the profile again and again.
    void SaveIfChanged()
    {
        string now = FieldJson.Write(Data);
        if (now != lastSaved)
            StorageController.Instance.SaveAll();
        lastSaved = now;
        Changed.Raise();
    }
}
