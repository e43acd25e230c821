using System.Text.Json.Nodes;
using Hopreel.Game.Net;
using Hopreel.Game.Social.Clans.Chat;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Clans;

/// <summary>Requests about clans.</summary>
public static class ClanServerRequests
{
    extension(GameServer server)
    {
        /// <summary>Founds a clan. If it has a tag, it exists already and is changed, which only its founder may do.</summary>
        public GameServerRequest<ClanInfoS> PostNewClanInfoToServer(ClanInfoS clan) =>
            OwnProfile.Instance!.UpdateFrom(
                server.Ask<ClanInfoS>(
                    "social.clancreate",
                    new JsonObject { ["usertag"] = AppUtils.GetUserTag(), ["claninfo"] = JsonNode.Parse(FieldJson.Write(clan)) }
                ),
                isJustFounded: true
            );

        /// <summary>The answer is the player's own profile, which names their clan.</summary>
        public GameServerRequest<UserProfileS> PostJoinOrLeftClan(string clanTag, bool join) =>
            OwnProfile.Instance!.UpdateFrom(
                server.Ask<UserProfileS>(
                    "social.clanjoinleft",
                    new JsonObject
                    {
                        ["usertag"] = AppUtils.GetUserTag(),
                        ["clantag"] = clanTag,
                        ["join"] = join,
                    }
                )
            );

        /// <summary>Removes a member from the clan. Only its founder may do this.</summary>
        public GameServerRequest<object> PostClanMemberManage(string clanTag, string userTag) =>
            server.Ask<object>(
                "social.clanmembermanage",
                new JsonObject
                {
                    ["clantag"] = clanTag,
                    ["usertag"] = userTag,
                    ["join"] = false,
                }
            );

        /// <param name="search">A clan's code, or part of its name.</param>
        public GameServerRequest<ClanList> RequestClanRankList(ListType list, ISOCountryCode country = ISOCountryCode.XX, string search = "") =>
            server.Ask<ClanList>(
                "social.requestclanranklist",
                new JsonObject
                {
                    ["listType"] = (int)list,
                    ["countrycode"] = (int)country,
                    ["search"] = search,
                }
            );

        public GameServerRequest<FriendList> RequestClanMemberList(string clanTag, ListType list = ListType.ClanMember) =>
            server.Ask<FriendList>("social.requestclanmemberlist", new JsonObject { ["clantorequesttag"] = clanTag, ["listtype"] = (int)list });

        public GameServerRequest<ClanChat> RequestClanChatMsgList(string clanTag) =>
            server.Ask<ClanChat>("social.requestclanchatmsg", new JsonObject { ["clantag"] = clanTag });

        /// <summary>Asks the clan for lives. The server knows how many the player may get.</summary>
        public GameServerRequest<ClanChat> PostClanChatMsg(string clanTag) =>
            server.Ask<ClanChat>("social.postclanchatmsg", new JsonObject { ["clantag"] = clanTag, ["msgtype"] = 1 });

        /// <summary>Gives a life to a member who has asked for it, or takes a gift.</summary>
        /// <param name="timestamp">The timestamp of that message.</param>
        public GameServerRequest<ClanChat> PostClanSendLife(string receiverTag, string timestamp, string clanTag) =>
            server.Ask<ClanChat>(
                "social.postclansendlife",
                new JsonObject
                {
                    ["clantag"] = clanTag,
                    ["receivertag"] = receiverTag,
                    ["timestamp"] = timestamp,
                }
            );
    }
}
