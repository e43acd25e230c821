using System.Text.Json.Nodes;
using Hopreel.Game.Net;
using Hopreel.Game.Social.Clans.Chat;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Clans;

/// <summary>Adds the requests about clans to <see cref="GameServer"/>.</summary>
public static class ClanServerRequests
{
    const int AllCountries = 999;

    extension(GameServer server)
    {
        /// <summary>Founds the clan if it has no tag yet. Otherwise, changes the existing clan, which only its founder may do.</summary>
        public GameServerRequest<ClanInfoS> PostNewClanInfoToServer(ClanInfoS clan) =>
            OwnProfile.Instance.UpdateFrom(
                server.Ask<ClanInfoS>(
                    "social.clancreate",
                    new JsonObject { ["usertag"] = AppUtils.GetUserTag(), ["claninfo"] = JsonNode.Parse(FieldJson.Write(clan)) }
                ),
                isJustFounded: true
            );

        /// <summary>Joins the clan or leaves it. The answer is the player's own profile, which names the clan that they are in now.</summary>
        public GameServerRequest<UserProfileS> PostJoinOrLeftClan(string clanTag, bool join) =>
            OwnProfile.Instance.UpdateFrom(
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

        /// <param name="country">Null for the clans of all countries.</param>
        /// <param name="search">A clan's code, or part of its name.</param>
        public GameServerRequest<ClanList> RequestClanRankList(ListType list, ISOCountryCode? country = null, string search = "") =>
            server.Ask<ClanList>(
                "social.requestclanranklist",
                new JsonObject
                {
                    ["listType"] = (int)list,
                    ["countrycode"] = (int?)country ?? AllCountries,
                    ["search"] = search,
                }
            );

        public GameServerRequest<FriendList> RequestClanMemberList(string clanTag, ListType list = ListType.ClanMember) =>
            server.Ask<FriendList>(
                "social.requestclanmemberlist",
                new JsonObject
                {
                    ["myclantag"] = OwnProfile.Instance.Profile.clantag,
                    ["clantorequesttag"] = clanTag,
                    ["listtype"] = (int)list,
                }
            );

        public GameServerRequest<ClanChat> RequestClanChatMsgList(string clanTag) =>
            server.Ask<ClanChat>("social.requestclanchatmsg", new JsonObject { ["clantag"] = clanTag });

        /// <summary>Asks the other members of the clan for this many lives. The server decides how many the player can get.</summary>
        public GameServerRequest<ClanChat> PostClanChatMsg(string clanTag, int lives)
        {
            var me = OwnProfile.Instance.Profile;
            string content = $"usertag@;{me.usertag}@@usernick@;{me.nick}@@type@;1@@received@;0@@request@;{lives}";
            return server.Ask<ClanChat>(
                "social.postclanchatmsg",
                new JsonObject
                {
                    ["clantag"] = clanTag,
                    ["msgtype"] = 1,
                    ["clanchatmsg"] = new JsonObject { ["msgcontent"] = content },
                }
            );
        }

        /// <summary>Answers a message in the clan chat: gives a life to a member who has asked for one, or takes a gift that a member has left.</summary>
        /// <param name="timestamp">Timestamp of the message with the request or the gift.</param>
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
