/*
 * Maps each API path to the access it needs and the handler that answers it, so a request can be
 * served by looking up one row. Most rows point straight at a method of the class that owns the
 * feature, while a few small answers are lambdas written in place. Rows for shipped JSON go
 * through one of the shared file objects and hand it the log of the current call. The table is
 * built once, when the class is initialized.
 */
using System.Text.Json;
using Hopreel.Server.Access;
using Hopreel.Server.Simulation;
using Hopreel.Server.Social;

namespace Hopreel.Server;

/// <summary>All paths of the server's API. For any other path, the server returns the file with this path in the folder "public", if there is one.</summary>
static class Endpoints
{
    /// <summary>
    /// One object per file serves all calls for as long as the process runs, so whatever it keeps
    /// is shared between requests. The lambdas in the table look these fields up when a call
    /// arrives, not when the table is built.
    /// </summary>
    static readonly JsonFile<JsonElement> versions = new("versions.json"),
        offers = new("offers.json"),
        remote = new("remote.json");

    /// <summary>
    /// Arguments that a row leaves out take the defaults of the constructor, so a new row must name
    /// each flag that it needs. For example, "state.check" sets both ListsGrants and
    /// WorksOnFullDisk, whereas "state.wait" sets neither. The spread copies the rows of Bundles
    /// once, during initialization, so rows added there later would not appear here.
    /// </summary>
    public static readonly Endpoint[] All =
    [
        new("link.login.v3", Needs.Signature, Accounts.Login),
        new("link.known", Needs.Session, Accounts.IsIdentityKnown),
        new("link.service", Needs.Token, Accounts.LinkService),
        new("data.remove", Needs.Session, Accounts.Remove),
        new("state.save", Needs.Session, Saves.Save),
        new("state.load", Needs.Session, Saves.Load),
        new("state.check", Needs.Session, Saves.GetNews, ListsGrants: true, WorksOnFullDisk: true),
        new("state.wait", Needs.Session, Saves.WaitForNews),
        new("social.saveusernick", Needs.Session, Players.SaveNick),
        new("social.requestuserprofile", Needs.Session, Players.RequestProfile),
        new("social.followsomeone", Needs.Session, Players.Follow),
        new("social.requestfriendlist", Needs.Session, Players.ListFriends),
        new("social.personalrank", Needs.Session, Players.RankList),
        new("social.clancreate", Needs.Session, Clans.Create),
        new("social.clanjoinleft", Needs.Session, Clans.JoinOrLeave),
        new("social.clanmembermanage", Needs.Session, Clans.ManageMember),
        new("social.requestclaninfo", Needs.Session, Clans.RequestInfo, WorksOnFullDisk: true),
        new("social.requestclanmemberlist", Needs.Session, Clans.ListMembers, WorksOnFullDisk: true),
        new("social.requestclanranklist", Needs.Session, Clans.RankList),
        new("social.requestclanchatmsg", Needs.Session, ClanChat.Read, WorksOnFullDisk: true),
        new("social.postclanchatmsg", Needs.Session, ClanChat.Post),
        new("social.postclansendlife", Needs.Session, ClanChat.SendLife, ListsGrants: true),
        new("social.remotetrigger", Needs.Session, Tournaments.Trigger, ListsGrants: true),
        new("mails.fetchlist", Needs.Session, Mails.List, WorksOnFullDisk: true),
        new("mails.acceptlifeorliferequest", Needs.Session, Mails.Accept, ListsGrants: true),
        new("mails.lifesenttoday", Needs.Session, Mails.SentToday),
        new("mails.sendorrequestlife", Needs.Session, Mails.SendOrRequest),
        new("facebook.myinfo", Needs.Session, SocialNetwork.MyInfo),
        new("facebook.sendmyfriendlist", Needs.Session, SocialNetwork.SaveFriends),
        new("facebook.playerlist", Needs.Session, SocialNetwork.RandomPlayers),
        new("facebook.payment", Needs.Nothing, Payments.Accept),
        new("invite.claimreward", Needs.Session, SocialNetwork.ClaimInvitation, ListsGrants: true),
        // Tells no place, because clients send only their address in the local network.
        new("ip", Needs.Signature, static _ => new Reply(null) { City = "", Country = "" }),
        new("versions", Needs.Nothing, call => versions.Read(call.Log), "GET"),
        .. Bundles.Endpoints,
        new("offers.list", Needs.Nothing, call => offers.Read(call.Log)),
        new("remote.config", Needs.Nothing, call => remote.Read(call.Log), "GET"),
        new("analytics.upload", Needs.Session, Analytics.Upload),
        // Discards the clients' log messages, because nobody reads them.
        new("log", Needs.Nothing, static _ => null),
    ];
}
