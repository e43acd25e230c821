/*
 * Sends the server the requests in validRequests, first with proper bodies and then, path by path,
 * with malformedBodies, and checks both the answers and the log. Tests that act as a player log in
 * first and pass the session to Post, which returns the parsed answer: Status reads its status,
 * and the contents lie under "data". Further tests cover the origin of a request, the signature of
 * a save, the cleaning of names, and what a plain GET may fetch. One test sends nothing and
 * compares the enums of game and server by reflection.
 */
using System.Net;
using System.Text;
using System.Text.Json.Nodes;
using Hopreel.Game.Net;
using Hopreel.Game.Social.Clans;

namespace Hopreel.Tests.Server;

public class EndpointTests : ServerTest
{
    /// <summary>Requests of a player: the path, the body that the game sends, and a field that the response must contain, or "".</summary>
    static readonly (string Path, string Body, string Field)[] validRequests =
    [
        ("link.known", """{"facebookid":"7","facebooktoken":"x"}""", "known"),
        ("state.save", """{"state":{},"previous":0}""", "date"),
        ("state.load", "{}", "ts"),
        ("state.check", "{}", "gifts"),
        ("social.saveusernick", """{"usertag":"","nick":"Zoë <b>","country":80}""", "nick"),
        ("social.requestuserprofile", """{"usertag":"MAPLE"}""", "fbavatarurl"),
        ("social.followsomeone", """{"mytag":"","someonetag":["MAPLE"],"action":"follow"}""", ""),
        ("social.requestfriendlist", """{"usertag":""}""", "arrfriendinfo"),
        ("social.personalrank", """{"listtype":12}""", "arrfriendinfo"),
        ("social.personalrank", """{"listtype":15,"search":"#maple"}""", "arrfriendinfo"),
        ("social.requestclanranklist", """{"listType":13,"countrycode":102}""", "arrclaninfo"),
        ("social.requestclaninfo", """{"clantorequesttag":"CLOVER"}""", "foundertag"),
        ("social.requestclanmemberlist", """{"clantorequesttag":"CLOVER","listtype":9}""", "arrfriendinfo"),
        ("social.clanjoinleft", """{"clantag":"CLOVER","join":true}""", "clanname"),
        ("social.requestclanchatmsg", """{"clantag":"CLOVER"}""", "arrclanchatmsg"),
        ("social.remotetrigger", """{"triggertype":3,"myusertag":"","someoneusertag":""}""", "tagstring"),
        ("mails.fetchlist", """{"usertag":""}""", ""),
        ("mails.acceptlifeorliferequest", """{"mailindex":[1,2],"incominglife":true}""", ""),
        ("mails.lifesenttoday", "{}", ""),
        ("mails.sendorrequestlife", """{"from":"","to":["MAPLE"],"socialref":"friendlist","attachments":"life@;1","msgtype":1}""", ""),
        ("facebook.myinfo", """{"facebookid":"7","first_name":"Ann_Marie","url_picture":"file:///etc/passwd"}""", "gameName"),
        ("facebook.sendmyfriendlist", """{"myusertag":"","fbfriendidlist":["7"]}""", ""),
        ("facebook.playerlist", """{"usertag":"","count":35}""", "fbPlayerList"),
        ("invite.claimreward", """{"inviteUseId":"MAPLE","myUserID":""}""", "code"),
        ("analytics.upload", """{"eventname":"x","stringmap":"a:b,,c","longmap":"d:x","doublemap":"e:NaN","id":"1"}""", ""),
        ("ip", """{"ip":"127.0.0.1"}""", ""),
        ("offers.list", """{"platform":"android","gameversion":4}""", "list"),
        ("log", """{"action":"payment","data":{}}""", ""),
    ];

    /// <summary>Files that the game downloads without logging in, and a field that each must contain.</summary>
    static readonly (string Path, string Field)[] downloads = [("versions", "androidLeast"), ("remote.config", "RT_IAP_ON")];

    static readonly string[] malformedBodies =
    [
        "",
        "[]",
        "null",
        "{",
        "\0",
        new('[', 5000),
        """
            {"\ud83d":1,"state":{"\ud83d":1},"usertag":"\ud83d","clantag":"\ud83d","clantorequesttag":"\ud83d","inviteUseId":"\ud83d","nick":"\ud83d",
            "url_picture":"\ud83d","first_name":"\ud83d","someonetag":["\ud83d"],"to":["\ud83d"],"fbfriendidlist":["\ud83d"]}
            """,
        """
            {"state":[],"usertag":{},"someonetag":"x","listtype":"x","listType":1.5,"triggertype":1e99,"clantag":[],"clantorequesttag":7,"mailindex":[{}],
            "to":7,"url_picture":true,"fbfriendidlist":[null],"count":"x","inviteUseId":[],"eventname":7,"nick":7,"claninfo":[],"clanchatmsg":"x"}
            """,
    ];

    /// <param name="hasOwnColumns">Whether an operator has added a column to every table of the database.</param>
    [Theory, InlineData(false), InlineData(true)]
    public async Task Every_path_responds_with_the_fields_that_the_game_reads(bool hasOwnColumns)
    {
        // The column is added before the login, so the login and all requests below run against
        // the changed tables. A query that relies on the number of columns, such as an INSERT
        // without column names, would fail here.
        if (hasOwnColumns)
            Restart(AddColumnToAllTables);
        string player = (await LogIn("phone")).Session;
        foreach (var (path, body, field) in validRequests)
        {
            // The requests run in the order of the table and for one player, so each meets what
            // the earlier ones left behind: the chat of CLOVER is requested after joining that
            // clan.
            var answer = await Post(path, body, player);
            // A JSON null is a null node, so a field that is present but null fails like a missing
            // one. The message names the path, which the loop would otherwise hide.
            Assert.True(Status(answer) == "ok" && (field == "" || answer["data"]![field] != null), $"{path}: {answer.ToJsonString()}");
        }
        // This client hides the field of the same name, so the downloads go out without any header
        // that the test's own client may carry.
        using var client = new HttpClient();
        foreach (var (path, field) in downloads)
            Assert.NotNull(JsonNode.Parse(await client.GetStringAsync($"{address}v2/{path}"))!["data"]![field]);
        // A request can succeed and still leave a complaint in the log, which the status would not
        // show.
        Assert.Empty(log);
    }

    /// <summary>
    /// Lets SQLite write the statements: the inner query joins one ALTER TABLE per table with
    /// semicolons, and the outer call runs the result, so new tables are covered without a change
    /// here.
    /// </summary>
    void AddColumnToAllTables()
    {
        // SQLite refuses to alter its internal tables, whose names start with "sqlite_".
        const string tables = "sqlite_schema WHERE type = 'table' AND name NOT LIKE 'sqlite_%'";
        RunSql((string)RunSql($"SELECT group_concat('ALTER TABLE ' || name || ' ADD COLUMN note TEXT', ';') FROM {tables}")!);
    }

    [Fact]
    public async Task A_web_page_cannot_create_players()
    {
        // Browsers add this header to requests that a page sends to another site. As a default
        // header, it goes out with the login below.
        client.DefaultRequestHeaders.Add("Origin", "http://page.example");
        Assert.Equal("error", Status(await Post("link.login.v3")));
    }

    [Fact]
    public async Task Malformed_requests_get_an_error_and_the_server_keeps_running()
    {
        string player = (await LogIn("phone")).Session;
        foreach (var (path, _, _) in validRequests)
        {
            // Any status but an empty one passes, even "ok", because a path may have no use for
            // the broken field. What counts is that an answer comes.
            foreach (string body in malformedBodies)
                Assert.NotEqual("", Status(await Post(path, body, player)));
        }
        // The same session must still work after all broken requests.
        Assert.Equal("ok", Status(await Post("state.load", login: player)));
        // The log may be empty, but a line about anything else, such as an unexpected exception,
        // fails the test.
        Assert.All(log, line => Assert.Contains("malformed request", line));
    }

    // Game and server share no code, so each has these enums of its own.
    [Theory, InlineData(typeof(ListType)), InlineData(typeof(ClanStatus))]
    public void Game_and_server_use_the_same_numbers_for_list_types_and_clan_statuses(Type gameEnum)
    {
        // The server's enum is looked up by the simple name of the game's enum, so the two must
        // keep the same name. If one is renamed or moved, throwOnError ends the test here.
        var serverEnum = typeof(Hopreel.Server.RunningServer).Assembly.GetType($"Hopreel.Server.Social.{gameEnum.Name}", throwOnError: true)!;
        Assert.Equal(ValuesOf(gameEnum), ValuesOf(serverEnum));

        // Pairs each number with its name, so a renamed, missing or renumbered value makes the
        // lists differ. The cast works for enums based on int; one based on byte would throw.
        static IEnumerable<(int, string)> ValuesOf(Type numbers) =>
            Enum.GetValuesAsUnderlyingType(numbers).Cast<int>().Select(number => (number, Enum.GetName(numbers, number)!));
    }

    // A name of many lines would cover parts of other players' windows.
    [Theory]
    [InlineData("social.saveusernick", """{"nick":"\n\n Eve\r\n\u0000"}""", "nick")]
    [InlineData("facebook.myinfo", """{"first_name":"\n\n Eve\r\n\u0000"}""", "gameName")]
    [InlineData("social.clancreate", """{"claninfo":{"name":"\n\n Eve\r\n\u0000"}}""", "name")]
    public async Task Line_breaks_and_control_characters_are_removed_from_names(string path, string body, string name) =>
        Assert.Equal("Eve", (string?)(await Post(path, body, (await LogIn("phone")).Session))["data"]![name]);

    [Fact]
    public async Task A_save_without_a_valid_signature_is_refused()
    {
        string player = (await LogIn("phone")).Session;
        byte[] body = """{"state":{"coins":1},"previous":0}"""u8.ToArray();
        // The last signature is genuine but belongs to a body with 2 coins instead of 1, so it
        // shows that a signature counts only for the body it was made for.
        foreach (string? signature in (string?[])[null, "", "AAAA", Sign("""{"state":{"coins":2},"previous":0}""")])
            Assert.Equal("error", Status(await Send("state.save", body, player, signature)));
        // Loading needs no signature; only the save was refused for lacking one.
        Assert.Equal("ok", Status(await Send("state.load", "{}"u8.ToArray(), player, signature: null)));
        Assert.Equal("ok", Status(await Send("state.save", body, player, Sign(Encoding.UTF8.GetString(body)))));
    }

    [Fact]
    public async Task Picture_addresses_from_games_are_ignored_and_only_public_files_can_be_downloaded()
    {
        string player = (await LogIn("phone")).Session;
        // A second player reports the picture, because the list that is checked below shows the
        // other players and not the one who asks.
        await Post("facebook.myinfo", """{"first_name":"Eve","url_picture":"http://127.0.0.1:1/count-my-visitors.png"}""", (await LogIn("tablet")).Session);
        var others = (await Post("facebook.playerlist", """{"count":35}""", player))["data"]!["fbPlayerList"]!.AsArray();
        // Only two players have logged in, so the server must fill up the list by itself to reach
        // 29.
        Assert.InRange(others.Count, 29, 35);
        using var client = new HttpClient();
        Assert.All(others, other => Assert.Equal("", (string?)other!["fbpic"]));
        // Tries the root, folders, a path that is meant for POST, and a way out of the bundle
        // folder. The slashes there are written as %2f because the client would resolve a plain
        // "../" before sending.
        foreach (string other in (string[])["", "v2/", "v2/state.save", "v2-bundles/", "v2-bundles/..%2f..%2fcontent/settings/SigningSettings.json"])
            Assert.NotEqual(HttpStatusCode.OK, (await client.GetAsync(address + other)).StatusCode);
    }
}
