namespace Hopreel.Server;

/// <summary>Something that the server answers to.</summary>
sealed record ServerPath(string Name, Needs Needs, Func<Call, object?> Handler, string Method = "POST");

/// <summary>All that the server answers to; anything else is not found.</summary>
static class Paths
{
    public static readonly ServerPath[] All =
    [
        new("v2/link.login.v3", Needs.Signature, Accounts.Login),
        new("v2/link.service", Needs.Token, Accounts.LinkService),
        new("v2/data.remove", Needs.Session, Accounts.Remove),

        new("v2/state.save", Needs.Session, Saves.Save),
        new("v2/state.load", Needs.Session, Saves.Load),
        new("v2/state.check", Needs.SessionOrNetwork, Saves.Check),

        new("v2/social.saveusernick", Needs.Session, Players.SaveNick),
        new("v2/social.requestuserprofile", Needs.Session, Players.RequestProfile),
        new("v2/social.followsomeone", Needs.Session, Players.Follow),
        new("v2/social.requestfriendlist", Needs.Session, Players.Friends),
        new("v2/social.personalrank", Needs.Session, Players.RankList),

        new("v2/social.clancreate", Needs.Session, Clans.Create),
        new("v2/social.clanjoinleft", Needs.Session, Clans.JoinOrLeave),
        new("v2/social.clanmembermanage", Needs.Session, Clans.ManageMember),
        new("v2/social.requestclaninfo", Needs.Session, Clans.Request),
        new("v2/social.requestclanmemberlist", Needs.Session, Clans.Members),
        new("v2/social.requestclanranklist", Needs.Session, Clans.RankList),

        new("v2/social.requestclanchatmsg", Needs.Session, ClanChat.Request),
        new("v2/social.postclanchatmsg", Needs.Session, ClanChat.Post),
        new("v2/social.postclansendlife", Needs.Session, ClanChat.SendLife),

        new("v2/social.remotetrigger", Needs.Session, Tournaments.Trigger),

        new("v2/mails.fetchlist", Needs.Session, Mails.List),
        new("v2/mails.acceptlifeorliferequest", Needs.Session, Mails.Accept),
        new("v2/mails.lifesenttoday", Needs.Session, Mails.SentToday),
        new("v2/mails.sendorrequestlife", Needs.Session, Mails.SendOrRequest),

        new("v2/facebook.myinfo", Needs.Session, Network.MyInfo),
        new("v2/facebook.sendmyfriendlist", Needs.Session, Network.MyFriends),
        new("v2/facebook.playerlist", Needs.Session, Network.RandomPlayers),
        new("v2/invite.claimreward", Needs.Session, Network.ClaimInvitation),

        new("v2/ip", Needs.Signature, Startup.Whereabouts),
        new("v2/versions", Needs.Nothing, Startup.Versions, "GET"),
        .. Bundles.Lists,
        new("v2/offers.list", Needs.Nothing, _ => Startup.ReadFile("offers.json")),
        new("v2/remote.config", Needs.Nothing, _ => Startup.ReadFile("remote.json"), "GET"),
        new("v2/analytics.upload", Needs.Session, Analytics.Upload),
        new("v2/log", Needs.Nothing, Startup.Log),
    ];
}
