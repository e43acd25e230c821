using System.Text.Json.Nodes;
using Hopreel.Game.Net;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Ranks;

/// <summary>Who leads, as the game server knows it.</summary>
public static class RankQuestions
{
    extension(GameServer server)
    {
        /// <param name="search">A player's code, or a part of his name.</param>
        public GameServerRequest<FriendList> RequestPersonalRankList(ListType list, string search = "") =>
            server.Ask<FriendList>("social.personalrank", new JsonObject { ["listtype"] = (int)list, ["search"] = search });
    }
}
