using System.Text.Json.Nodes;
using Hopreel.Game.Net;

namespace Hopreel.Game.Social.Mail;

/// <summary>Adds the requests about the inbox to <see cref="GameServer"/>: for letters, and for lives that players send to each other.</summary>
public static class MailServerRequests
{
    extension(GameServer server)
    {
        public GameServerRequest<List<MailObjectS>> RequestMailList() =>
            server.Ask<List<MailObjectS>>("mails.fetchlist", new JsonObject { ["usertag"] = AppUtils.GetUserTag() });

        /// <summary>
        /// Takes the gifts of these messages. The answer contains only the ids of messages whose gifts were not taken before. The others bring nothing.
        /// </summary>
        public GameServerRequest<List<int>> PostAcceptMailAttachments(params IEnumerable<int> mails) =>
            server.Ask<List<int>>(
                "mails.acceptlifeorliferequest",
                new JsonObject { ["mailindex"] = new JsonArray([.. mails.Select(mail => (JsonNode)mail)]), ["incominglife"] = true }
            );

        public GameServerRequest<List<LifeSent>> RequestLifeSentToday() => server.Ask<List<LifeSent>>("mails.lifesenttoday", new JsonObject());

        /// <summary>Sends a life to each of these players, or asks each of them for one.</summary>
        public GameServerRequest<object> PostSendOrRequestLife(IEnumerable<string> userTags, bool sends) =>
            server.Ask<object>(
                "mails.sendorrequestlife",
                new JsonObject
                {
                    ["from"] = AppUtils.GetUserTag(),
                    ["to"] = new JsonArray([.. userTags.Select(tag => (JsonNode)tag)]),
                    ["socialref"] = "friendlist",
                    ["attachments"] = "life@;1",
                    ["msgtype"] = sends ? 1 : 0,
                }
            );
    }
}
