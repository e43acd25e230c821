/*
 * Builds the JSON bodies of the requests about players and hands them to GameServer.Ask, whose
 * request object goes back to the caller to wait on. Requests whose answer is a profile or a clan
 * pass through OwnProfile.UpdateFrom on the way, so OwnProfile.Instance must exist before one of
 * them is made.
 */
using System.Text.Json.Nodes;
using Hopreel.Game.Net;

namespace Hopreel.Game.Social.Players;

/// <summary>Adds the requests about players to <see cref="GameServer"/>, including those about the local player's own profile.</summary>
public static class PlayerServerRequests
{
    extension(GameServer server)
    {
        // The country goes out as a number, so the numbers behind its values must not change.
        public GameServerRequest<UserProfileS> SaveUserNick(string nick) =>
            OwnProfile.Instance.UpdateFrom(
                server.Ask<UserProfileS>(
                    "social.saveusernick",
                    new JsonObject
                    {
                        ["usertag"] = AppUtils.GetUserTag(),
                        ["nick"] = nick,
                        ["country"] = (int)StorageController.User.Country,
                    }
                )
            );

        // Takes any player's tag, so the answer that passes through UpdateFrom may describe
        // someone else.
        public GameServerRequest<UserProfileS> RequestUserProfile(string userTag) =>
            OwnProfile.Instance.UpdateFrom(server.Ask<UserProfileS>("social.requestuserprofile", new JsonObject { ["usertag"] = userTag }));

        // Reads the player's own clan tag at the moment of the call, so a later change of clan is
        // not in a request already made.
        public GameServerRequest<ClanInfoS> RequestClanInfo(string clanTag) =>
            OwnProfile.Instance.UpdateFrom(
                server.Ask<ClanInfoS>(
                    "social.requestclaninfo",
                    new JsonObject { ["myclantag"] = OwnProfile.Instance.Profile.clantag, ["clantorequesttag"] = clanTag }
                )
            );

        /// <summary>Adds a player to the local player's friends, or removes them. The answer is the local player's own profile.</summary>
        public GameServerRequest<UserProfileS> FollowSomeone(string userTag, bool follows = true) =>
            OwnProfile.Instance.UpdateFrom(
                server.Ask<UserProfileS>(
                    "social.followsomeone",
                    new JsonObject
                    {
                        ["mytag"] = AppUtils.GetUserTag(),
                        ["someonetag"] = new JsonArray(userTag),
                        ["action"] = follows ? "follow" : "unfollow",
                    }
                )
            );

        // Goes straight to the caller without UpdateFrom, so OwnProfile gets nothing from it here.
        public GameServerRequest<FriendList> RequestTavFriendList() =>
            server.Ask<FriendList>("social.requestfriendlist", new JsonObject { ["usertag"] = AppUtils.GetUserTag() });
    }
}
