/*
 * Checks that the player's own profile, meaning name, country and clan, stays right in the client
 * and on the server. The tests provoke awkward timings: choices made offline, responses held back
 * or arriving in either order, and answers about other players. A held request waits for a task
 * that the test completes, which makes the order of events certain. OnServer gives the server's
 * view through a second login, and Me gives the client's view.
 */
using Hopreel.Game.Net;
using Hopreel.Game.Social.Clans;
using Hopreel.Game.Social.Players;
using Hopreel.Phone;
using Hopreel.Tests.Game.Net;

namespace Hopreel.Tests.Game.Social;

public sealed class OwnProfileTests : OnlineGameTest
{
    /// <summary>
    /// Starting the game twice on this folder within a test acts as a restart with the same save.
    /// </summary>
    string Data => Path.Combine(folder, "player");

    static OwnProfile Me => OwnProfile.Instance;

    [Fact]
    public void A_name_chosen_offline_and_the_country_are_sent_to_the_server_at_login()
    {
        // No server is set up here, so the name and country can only be kept in the save until the
        // next start.
        using (GameHost.StartOnMap(Data, prepare: () => Device.Current = new FakeDevice { Country = "IE" }))
        {
            Me.Rename("Zoë");
            Assert.Equal(("Zoë", (int)ISOCountryCode.IE, null), (Me.Profile.nick, Me.Profile.country, Me.Clan));
        }
        var release = new TaskCompletionSource();
        // Stalls the upload of the name, so there is a moment when the server knows the player but
        // not yet the name.
        var connection = new ResponseLosingConnection { Holds = ("saveusernick", release.Task) };
        using var game = GameHost.StartOnMap(Data, prepare: () => UseServer(connection)).WaitFor(() => connection.IsHolding);
        // The server has sent a profile without the name by now.
        Assert.Equal("Zoë", Me.Profile.nick);
        release.SetResult();
        // Polled, because the upload goes on only after the release and takes several frames to
        // arrive.
        game.WaitFor(() => OnServer() is ("Zoë", (int)ISOCountryCode.IE));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void The_players_own_profile_always_has_the_current_clan_even_offline()
    {
        int news = 0;
        using (var game = StartOnline(Data))
        {
            Me.Changed += () => news++;
            Do(game, GameServer.Instance.PostNewClanInfoToServer(new() { name = "Moles" }));
            Assert.Equal(("Moles", Me.Profile.usertag), (Me.Clan!.name, Me.Clan.foundertag));
            // Leaving is the same request as joining, with an empty tag and join set to false.
            Do(game, GameServer.Instance.PostJoinOrLeftClan("", join: false));
            game.WaitFor(() => Me.Clan == null);
            Do(game, GameServer.Instance.PostJoinOrLeftClan("CLOVER", join: true));
            // These two answers concern another clan and another player. They must not replace the
            // player's own clan, which the wait below checks.
            Do(game, GameServer.Instance.RequestClanInfo("HATTER"));
            Do(game, GameServer.Instance.RequestUserProfile("MAPLE"));
            game.WaitFor(() => Me.Clan?.name == "Lucky Clovers");
            // At least one change each for founding, leaving and joining.
            Assert.True(news >= 3);
        }
        // Started without a server, so the clan must come from the save.
        using (GameHost.StartOnMap(Data))
            Assert.Equal(("Lucky Clovers", "CLOVER"), (Me.Clan!.name, Me.Profile.clantag));
    }

    [Fact]
    public void Leaving_a_clan_takes_effect_even_if_another_response_arrives_first()
    {
        var connection = new SlowLeavingConnection();
        using var game = GameHost.StartOnMap(Data, prepare: () => UseServer(connection)).WaitFor(() => GameServer.Instance.IsOnline);
        Do(game, GameServer.Instance.PostNewClanInfoToServer(new() { name = "Moles" }));
        var leaving = GameServer.Instance.PostJoinOrLeftClan("", join: false);
        // This profile is answered while the request to leave is still held, so it still names the
        // clan. It must not make the later answer count for nothing.
        Do(game, GameServer.Instance.RequestUserProfile(Me.Profile.usertag));
        Assert.NotNull(Me.Clan);
        connection.Gate.SetResult();
        game.WaitFor(() => leaving.IsDone && Me.Clan == null);
    }

    // The game asks for the profile after founding the clan, but the server answers that request first. So the profile lacks the clan.
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_founder_is_in_the_new_clan_whatever_the_order_of_the_responses(bool isClanLast)
    {
        var connection = new ResponseLosingConnection();
        using var game = GameHost.StartOnMap(Data, prepare: () => UseServer(connection)).WaitFor(() => GameServer.Instance.IsServerUpToDate);
        TaskCompletionSource profile = new(),
            clan = new();
        connection.Holds = ("social.requestuserprofile", profile.Task);
        var early = GameServer.Instance.Ask<UserProfileS>("social.requestuserprofile", new UserProfileS { usertag = AppUtils.GetUserTag() });
        // The profile request has to be under way before the clan is founded, or its answer could
        // already include the clan.
        game.WaitFor(() => connection.IsHolding);
        // The profile request already waits for its own task, so changing Holds now affects only
        // the founding.
        connection.Holds = ("social.clancreate", clan.Task);
        var founding = GameServer.Instance.PostNewClanInfoToServer(new() { name = "Moles" });
        Me.UpdateFrom(early);
        // With isClanLast the profile is answered first and then the clan, otherwise the other way
        // round.
        TaskCompletionSource[] answers = isClanLast ? [profile, clan] : [clan, profile];
        answers[0].SetResult();
        // Waits until the first answer has been taken in before the second is released. Otherwise
        // both could arrive together and the order would be left to chance.
        game.WaitFor(() => founding.IsDone || early.IsDone);
        answers[1].SetResult();
        game.WaitFor(() => founding.IsDone && early.IsDone);
        // Frames of length 0, so that no regular check can repair a wrong state.
        game.WaitFor(() => Me.Clan?.name == "Moles", frame: 0);
    }

    // Systems may report a region instead of a country, such as "419" for Latin America.
    [Theory]
    [InlineData("419")]
    [InlineData("12")]
    [InlineData("")]
    public void A_player_whose_country_is_unknown_can_play_online(string region)
    {
        using var game = GameHost.StartOnMap(Data, prepare: () =>
        {
            UseServer();
            Device.Current = new FakeDevice { Country = region };
        });
        // Each of the three regions must end up as XX on the server, and the login must not fail
        // because of them.
        game.WaitFor(() => OnServer() is (_, (int)ISOCountryCode.XX));
    }

    (string?, int) OnServer()
    {
        var me = Post("social.requestuserprofile", $$"""{"usertag":"{{AppUtils.GetUserTag()}}"}""", LogIn("friend").Result.Session).Result["data"];
        // Before the server has data for the player this gives (null, 0), so a wait can poll it
        // from the start.
        return me == null ? default : ((string?)me["nick"], (int)me["country"]!);
    }

    static void Do<T>(GameHost game, GameServerRequest<T> request)
        where T : class
    {
        game.WaitFor(() => request.IsDone);
        // Checked here so that a refused request fails at its own call and not in a later wait.
        Assert.Equal(GameServerResponseStatus.Ok, request.Answer!.Status);
    }

    /// <summary>Holds back requests to join or leave a clan until <see cref="Gate"/> is completed.</summary>
    sealed class SlowLeavingConnection() : DelegatingHandler(new SocketsHttpHandler())
    {
        public TaskCompletionSource Gate { get; } = new();

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
        {
            // Other requests pass at once and can overtake the one that is held.
            if (request.RequestUri!.AbsolutePath.EndsWith("clanjoinleft"))
                await MonitoredConnection.HoldBack(request, Gate.Task);
            // The request goes out only after the gate has opened, so until then the server still
            // counts the player as a member.
            return await base.SendAsync(request, cancellation);
        }
    }
}
