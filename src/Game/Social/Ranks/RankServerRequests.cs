using System.Text.Json.Nodes;
using Hopreel.Game.Net;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Ranks;

/// <summary>Adds the requests for rankings of players to <see cref="GameServer"/>.</summary>
public static class RankServerRequests
{
    extension(GameServer server)
    {
        /// <param name="search">A player's code, or part of their name.</param>
        public GameServerRequest<FriendList> RequestPersonalRankList(ListType list, string search = "") =>
            server.Ask<FriendList>("social.personalrank", new JsonObject { ["listtype"] = (int)list, ["search"] = search });
    }
}
