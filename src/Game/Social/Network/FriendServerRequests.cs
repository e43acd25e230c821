using System.Text.Json.Nodes;
using Hopreel.Game.Net;
using Hopreel.Phone;

namespace Hopreel.Game.Social.Network;

/// <summary>Adds the requests to <see cref="GameServer"/> by which players find friends whom they know from outside the game.</summary>
public static class FriendServerRequests
{
    extension(GameServer server)
    {
        /// <summary>
        /// Tells the server who the player's friends in the social network are. Two players become friends in the game, too, once each is in the other's list.
        /// </summary>
        public GameServerRequest<object> PostMyFacebookFriendsInfoToServer(IEnumerable<string> networkIds) =>
            server.Ask<object>(
                "facebook.sendmyfriendlist",
                new JsonObject { ["myusertag"] = AppUtils.GetUserTag(), ["fbfriendidlist"] = new JsonArray([.. networkIds.Select(id => (JsonNode)id)]) }
            );

        /// <summary>Asks whether the server knows this identity.</summary>
        public GameServerRequest<Acquaintance> AskWhetherKnown(SocialUser user) =>
            server.Ask<Acquaintance>("link.known", new JsonObject { ["facebookid"] = user.Id, ["facebooktoken"] = user.Token });

        /// <summary>Tells the server who has invited the player. The server accepts this only once for each player.</summary>
        public GameServerRequest<InviteClaim> InviteClaimReward(string inviterTag) =>
            server.Ask<InviteClaim>(
                "invite.claimreward",
                new JsonObject
                {
                    ["inviteUseId"] = inviterTag,
                    ["myUserID"] = server.SessionId,
                    ["myFacebookID"] = GameServer.SignedInUser?.Id ?? "",
                    ["myFacebookName"] = GameServer.SignedInUser?.Name ?? "",
                    // Empty, because the guest book has no pictures.
                    ["myFacebookIconUrl"] = "",
                    ["myGameName"] = GameController.Instance.GetUserInput(GameController.UserInputNick) ?? "",
                }
            );
    }
}
