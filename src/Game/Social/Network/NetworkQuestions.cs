using System.Text.Json.Nodes;
using Hopreel.Game.Net;
using Hopreel.Phone;

namespace Hopreel.Game.Social.Network;

/// <summary>How friends from elsewhere find each other here.</summary>
public static class NetworkQuestions
{
    extension(GameServer server)
    {
        /// <summary>Friends in the social network become friends here, once they play.</summary>
        public GameServerRequest<object> PostMyFacebookFriendsInfoToServer(IEnumerable<string> networkIds) => server.Ask<object>("facebook.sendmyfriendlist",
            new JsonObject { ["myusertag"] = AppUtils.GetUserTag(), ["fbfriendidlist"] = new JsonArray([.. networkIds.Select(id => (JsonNode)id)]) });

        /// <summary>Whether the server has met this one before.</summary>
        public GameServerRequest<Acquaintance> AskWhetherKnown(SocialUser user) =>
            server.Ask<Acquaintance>("link.known", new JsonObject { ["facebookid"] = user.Id, ["facebooktoken"] = user.Token });

        /// <summary>Tells, once, who has invited the player.</summary>
        public GameServerRequest<InviteClaim> InviteClaimReward(string inviterTag) => server.Ask<InviteClaim>("invite.claimreward",
            new JsonObject { ["inviteUseId"] = inviterTag, ["myGameName"] = GameController.Instance!.GetUserInput(GameController.UserInputNick) ?? "" });
    }
}
