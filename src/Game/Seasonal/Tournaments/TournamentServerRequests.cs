using System.Text.Json.Nodes;
using Hopreel.Game.Net;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Seasonal.Tournaments;

/// <summary>Requests to the game server about tournaments.</summary>
public static class TournamentServerRequests
{
    extension(GameServer server)
    {
        /// <summary>Takes part in a tournament, asks for its state, or takes its prize.</summary>
        public GameServerRequest<RemoteTriggerS> CommonRemoteTrigger(RemoteTriggerType trigger) =>
            server.Ask<RemoteTriggerS>(
                "social.remotetrigger",
                new JsonObject
                {
                    ["triggertype"] = (int)trigger,
                    ["myusertag"] = AppUtils.GetUserTag(),
                    ["myclantag"] = OwnProfile.Instance.Profile.clantag,
                    ["someoneusertag"] = "",
                }
            );
    }
}
