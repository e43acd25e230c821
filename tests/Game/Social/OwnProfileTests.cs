using Hopreel.Game.Net;
using Hopreel.Game.Social.Clans;
using Hopreel.Game.Social.Players;
using Hopreel.Phone;
using Hopreel.Tests.Game.Net;

namespace Hopreel.Tests.Game.Social;

public sealed class OwnProfileTests : OnlineGameTest
{
    string Data => Path.Combine(folder, "player");

    static OwnProfile Me => OwnProfile.Instance!;

    [Fact]
    public void A_name_given_offline_and_the_country_reach_the_server_with_the_login()
    {
        using (GameHost.StartOnMap(Data, prepare: () => Device.Current = new FakeDevice { Country = "IE" }))
        {
            Me.Rename("Zoë");
            Assert.Equal(("Zoë", (int)ISOCountryCode.IE, null), (Me.Profile.nick, Me.Profile.country, Me.Clan));
        }
        using var game = GameHost.StartOnMap(Data, prepare: () => UseServer());
        game.WaitFor(() => OnServer() is ("Zoë", (int)ISOCountryCode.IE));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Whoever_asks_the_own_clan_is_always_the_present_one_also_offline()
    {
        int news = 0;
        using (var game = StartOnline(Data))
        {
            Me.Changed += () => news++;
            Do(game, GameServer.Instance!.PostNewClanInfoToServer(new() { name = "Moles" }));
            Assert.Equal(("Moles", Me.Profile.usertag), (Me.Clan!.name, Me.Clan.foundertag));
            Do(game, GameServer.Instance!.PostJoinOrLeftClan("", join: false));
            game.WaitFor(() => Me.Clan == null);
            Do(game, GameServer.Instance!.PostJoinOrLeftClan("CLOVER", join: true));
            Do(game, GameServer.Instance!.RequestClanInfo("HATTER"));
            Do(game, GameServer.Instance!.RequestUserProfile("MAPLE"));
            game.WaitFor(() => Me.Clan?.name == "Lucky Clovers");
            Assert.True(news >= 3);
        }
        using (GameHost.StartOnMap(Data)) Assert.Equal(("Lucky Clovers", "CLOVER"), (Me.Clan!.name, Me.Profile.clantag));
    }

    [Fact]
    public void Who_has_left_a_clan_has_left_it_also_if_another_answer_overtakes()
    {
        var line = new LateLeaving();
        using var game = GameHost.StartOnMap(Data, prepare: () => UseServer(line)).WaitFor(() => GameServer.Instance!.IsOnline);
        Do(game, GameServer.Instance!.PostNewClanInfoToServer(new() { name = "Moles" }));
        var leaving = GameServer.Instance!.PostJoinOrLeftClan("", join: false);
        Do(game, GameServer.Instance!.RequestUserProfile(Me.Profile.usertag));
        Assert.NotNull(Me.Clan);
        line.Gate.SetResult();
        game.WaitFor(() => leaving.IsDone && Me.Clan == null);
    }

    // The server was asked for his profile after the clan, though it was quicker with that.
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_has_founded_a_clan_is_in_it_in_whichever_order_the_answers_come(bool isClanLast)
    {
        var line = new LineThatLosesAnswers();
        using var game = GameHost.StartOnMap(Data, prepare: () => UseServer(line)).WaitFor(() => GameServer.Instance!.KnowsAll);
        TaskCompletionSource profile = new(), clan = new();
        line.Holds = ("social.requestuserprofile", profile.Task);
        var early = GameServer.Instance!.Ask<UserProfileS>("social.requestuserprofile", new UserProfileS { usertag = AppUtils.GetUserTag() });
        game.WaitFor(() => line.IsHolding);
        line.Holds = ("social.clancreate", clan.Task);
        var founding = GameServer.Instance!.PostNewClanInfoToServer(new() { name = "Moles" });
        Me.Hear(early);
        TaskCompletionSource[] answers = isClanLast ? [profile, clan] : [clan, profile];
        answers[0].SetResult();
        game.WaitFor(() => founding.IsDone || early.IsDone);
        answers[1].SetResult();
        game.WaitFor(() => founding.IsDone && early.IsDone);
        // No time passes, so nobody asks once more by himself.
        game.WaitFor(() => Me.Clan?.name == "Moles", frame: 0);
    }

    // Systems also name regions without a country: "419" is Latin America.
    [Theory]
    [InlineData("419")]
    [InlineData("12")]
    [InlineData("")]
    public void Who_lives_nowhere_in_particular_plays_online_all_the_same(string region)
    {
        using var game = GameHost.StartOnMap(Data, prepare: () =>
        {
            UseServer();
            Device.Current = new FakeDevice { Country = region };
        });
        game.WaitFor(() => OnServer() is (_, (int)ISOCountryCode.XX));
    }

    (string?, int) OnServer()
    {
        var me = Post("social.requestuserprofile", $$"""{"usertag":"{{AppUtils.GetUserTag()}}"}""", LogIn("friend").Result.Session).Result["data"];
        return me == null ? default : ((string?)me["nick"], (int)me["country"]!);
    }

    static void Do<T>(GameHost game, GameServerRequest<T> question) where T : class
    {
        game.WaitFor(() => question.IsDone);
        Assert.Equal(GameServerResponseStatus.Ok, question.Answer!.Status);
    }

    /// <summary>Holds back that he leaves until it is let through.</summary>
    sealed class LateLeaving() : DelegatingHandler(new SocketsHttpHandler())
    {
        public TaskCompletionSource Gate { get; } = new();

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
        {
            if (request.RequestUri!.AbsolutePath.EndsWith("clanjoinleft")) await Gate.Task;
            return await base.SendAsync(request, cancellation);
        }
    }
}
