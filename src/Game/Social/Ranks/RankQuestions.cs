using System.Text.Json.Nodes;
using Hopreel.Game.Net;
using Hopreel.Game.Social.Clans;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Ranks;

/// <summary>Who leads, as the game server knows it.</summary>
public static class RankQuestions
{
    extension(GameServer server)
    {
        public GameServerRequest<FriendList> RequestPersonalRankList(ListType list) =>
            server.Ask<FriendList>("social.personalrank", new JsonObject { ["listtype"] = (int)list });

        public GameServerRequest<ClanList> RequestClanRankList(ListType list, ISOCountryCode country = ISOCountryCode.XX) =>
            server.Ask<ClanList>("social.requestclanranklist", new JsonObject { ["listType"] = (int)list, ["countrycode"] = (int)country });
    }
}
