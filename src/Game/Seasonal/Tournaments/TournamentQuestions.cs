using System.Text.Json.Nodes;
using Hopreel.Game.Net;

namespace Hopreel.Game.Seasonal.Tournaments;

/// <summary>How the player and his clan take part in tournaments.</summary>
public static class TournamentQuestions
{
    extension(GameServer server)
    {
        /// <summary>Takes part in a tournament, asks how it stands, or claims what it has brought.</summary>
        public GameServerRequest<RemoteTriggerS> CommonRemoteTrigger(RemoteTriggerType trigger) => server.Ask<RemoteTriggerS>("social.remotetrigger",
            new JsonObject { ["triggertype"] = (int)trigger, ["myusertag"] = AppUtils.GetUserTag(), ["someoneusertag"] = "" });
    }
}
