/*
 * Declares the server's API as data: a row joins a path to what the caller must present, the
 * method that answers and, where needed, an HTTP method or flags. The work itself is done in the
 * classes the rows refer to. Only the shipped JSON files are answered from here, by lambdas that
 * pass the call's log to a shared reader. Bundles contributes its own rows, which are merged in
 * when the class is initialized.
 */
using System.Text.Json;
using Hopreel.Server.Door;
using Hopreel.Server.Social;
using Hopreel.Server.World;

namespace Hopreel.Server;

/// <summary>All paths of the server's API. Any other path is a file in the folder "public" or is not found.</summary>
static class Paths
{
    /// <summary>
    /// Held in static fields so that every call for a file uses the same object instead of making a
    /// new one. "versions", for example, runs versions.Read with that call's log, and its result is
    /// the handler's result.
    /// </summary>
    static readonly ShippedFile<JsonElement> versions = new("versions.json"), offers = new("offers.json"), remote = new("remote.json");

    /// <summary>
    /// The strings are what clients send, so renaming one cuts off games that still use it, while a
    /// handler can be renamed freely. Gives and Looks are set row by row: "state.check" has both,
    /// "mails.fetchlist" only Looks and "invite.claimreward" only Gives. A row without them gets
    /// the constructor's defaults.
    /// </summary>
    public static readonly ServerPath[] All =
    [
        new("link.login.v3", Needs.Signature, Accounts.Login),
        new("link.known", Needs.Session, Accounts.Knows),
        new("link.service", Needs.Token, Accounts.LinkService),
        new("data.remove", Needs.Session, Accounts.Remove),

        new("state.save", Needs.Session, Saves.Save),
        new("state.load", Needs.Session, Saves.Load),
        new("state.check", Needs.Session, Saves.Check, Gives: true, Looks: true),
        new("state.wait", Needs.Session, Saves.Listen),

        new("social.saveusernick", Needs.Session, Players.SaveNick),
        new("social.requestuserprofile", Needs.Session, Players.RequestProfile),
        new("social.followsomeone", Needs.Session, Players.Follow),
        new("social.requestfriendlist", Needs.Session, Players.Friends),
        new("social.personalrank", Needs.Session, Players.RankList),

        new("social.clancreate", Needs.Session, Clans.Create),
        new("social.clanjoinleft", Needs.Session, Clans.JoinOrLeave),
        new("social.clanmembermanage", Needs.Session, Clans.ManageMember),
        new("social.requestclaninfo", Needs.Session, Clans.Request),
        new("social.requestclanmemberlist", Needs.Session, Clans.Members),
        new("social.requestclanranklist", Needs.Session, Clans.RankList),

        new("social.requestclanchatmsg", Needs.Session, ClanChat.Read, Looks: true),
        new("social.postclanchatmsg", Needs.Session, ClanChat.Post),
        new("social.postclansendlife", Needs.Session, ClanChat.SendLife, Gives: true),

        new("social.remotetrigger", Needs.Session, Tournaments.Trigger, Gives: true),

        new("mails.fetchlist", Needs.Session, Mails.List, Looks: true),
        new("mails.acceptlifeorliferequest", Needs.Session, Mails.Accept, Gives: true),
        new("mails.lifesenttoday", Needs.Session, Mails.SentToday),
        new("mails.sendorrequestlife", Needs.Session, Mails.SendOrRequest),

        new("facebook.myinfo", Needs.Session, Network.MyInfo),
        new("facebook.sendmyfriendlist", Needs.Session, Network.MyFriends),
        new("facebook.playerlist", Needs.Session, Network.RandomPlayers),
        new("facebook.payment", Needs.Nothing, Payments.Take),
        new("invite.claimreward", Needs.Session, Network.ClaimInvitation, Gives: true),

        new("ip", Needs.Signature, Startup.Whereabouts),
        new("versions", Needs.Nothing, call => versions.Read(call.Log), "GET"),
        .. Bundles.Lists,
        new("offers.list", Needs.Nothing, call => offers.Read(call.Log)),
        new("remote.config", Needs.Nothing, call => remote.Read(call.Log), "GET"),
        new("analytics.upload", Needs.Session, Analytics.Upload),
        new("log", Needs.Nothing, Startup.Log),
    ];
}
