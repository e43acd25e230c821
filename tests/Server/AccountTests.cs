using Microsoft.Data.Sqlite;

namespace Hopreel.Tests.Server;

public class AccountTests : ServerTest
{
    const string Ann = ""","facebooktoken":"of Ann","facebookid":"77" """, Annie = ""","facebooktoken":"of Annie","facebookid":"78" """;
    const string Secret = ""","devicesecret":"of the phone" """, OtherSecret = ""","devicesecret":"of a thief" """;

    [Fact]
    public async Task A_player_is_found_again_by_social_network_by_token_and_by_device()
    {
        var first = await LogIn("phone");
        Assert.Equal(first.Tag, (await LogIn("phone")).Tag);

        var byToken = await LogIn("new phone", $""","usertag":"{first.Tag}","token":"{first.Token}" """ + Ann);
        Assert.Equal((first.Tag, first.Token, "device"), (byToken.Tag, byToken.Token, byToken.Reason));
        Assert.NotEqual(first.Session, byToken.Session);

        var byNetwork = await LogIn("tablet", Ann);
        Assert.Equal((first.Tag, "facebook"), (byNetwork.Tag, byNetwork.Reason));
        Assert.NotEqual(first.Tag, (await LogIn("laptop", $""","usertag":"{first.Tag}","token":"guessed" """)).Tag);
    }

    [Fact]
    public async Task Several_names_lead_to_one_player()
    {
        var player = await LogIn("phone", Ann);
        Assert.Equal(player.Tag, (await LogIn("phone", Annie)).Tag);
        foreach (string name in (string[])[Ann, Annie]) Assert.Equal(player.Tag, (await LogIn("tablet of a friend", name)).Tag);
    }

    [Fact]
    public async Task An_identity_moves_to_the_player_who_links_it()
    {
        var old = await LogIn("tablet", Ann);
        var player = await LogIn("phone");
        Assert.Equal("ok", Status(await Post("link.service", """{"service":"facebook","token":"of Ann"}""", "Bearer " + player.Token)));
        Assert.Equal(player.Tag, (await LogIn("laptop", Ann)).Tag);
        Assert.Equal(old.Tag, (await LogIn("tablet")).Tag);
    }

    [Fact]
    public async Task A_computer_is_known_by_its_secret_and_one_from_before_by_its_name_until_it_has_one()
    {
        var player = await LogIn("phone");
        using (var records = new SqliteConnection($"Data Source={DatabaseFile};Pooling=false"))
        {
            records.Open();
            new SqliteCommand("UPDATE device SET awaits_secret = 1", records).ExecuteNonQuery();
        }
        Assert.Equal(player.Tag, (await LogIn("phone", Secret)).Tag);
        Assert.Equal(player.Tag, (await LogIn("renamed", Secret)).Tag);
        Assert.NotEqual(player.Tag, (await LogIn("phone")).Tag);
        Assert.NotEqual(player.Tag, (await LogIn("phone", OtherSecret)).Tag);

        // Who has chosen another of his games finds that one again.
        var other = await LogIn("tablet", Ann);
        Assert.Equal(other.Tag, (await LogIn("phone", Secret + Ann + $""","usertag":"{player.Tag}","token":"{player.Token}" """)).Tag);
        Assert.Equal(player.Tag, (await LogIn("phone", Secret)).Tag);
        await LogIn("phone", Secret + Ann + $""","usertag":"{other.Tag}","token":"{other.Token}" """);
        Assert.Equal(other.Tag, (await LogIn("phone", Secret)).Tag);
    }

    [Fact]
    public async Task Whoever_comes_first_with_the_name_of_anothers_computer_does_not_share_his_game()
    {
        Login thief = await LogIn("phone"), victim = await LogIn("phone", Secret);
        Assert.NotEqual(thief.Tag, victim.Tag);
        Assert.Equal((thief.Tag, victim.Tag), ((await LogIn("phone")).Tag, (await LogIn("phone", Secret)).Tag));
        // An older game that is updated has its token.
        Assert.Equal(thief.Tag, (await LogIn("phone", $""","usertag":"{thief.Tag}","token":"{thief.Token}" """ + OtherSecret)).Tag);
    }

    /// <summary>The settings show a computer's name, and letters to support tell it.</summary>
    [Theory]
    [InlineData("")]
    [InlineData(OtherSecret)]
    [InlineData(""","devicesecret":"phone" """)]
    [InlineData(""","usertag":"VICTIM","token":"guessed" """)]
    [InlineData(""","usertag":"VICTIM","token":"TOKEN" """)]
    [InlineData(""","usertag":"THIEF","token":"TOKEN" """)]
    [InlineData(""","usertag":"THIEF","token":"TOKEN" """ + OtherSecret)]
    [InlineData(Annie)]
    [InlineData(Annie + OtherSecret)]
    public async Task With_a_computers_name_nobody_gets_in_and_it_stays_whose_it_is(string more)
    {
        Login victim = await LogIn("phone", Secret), older = await LogIn("old phone"), thief = await LogIn("laptop", Annie);
        string claim = more.Replace("VICTIM", victim.Tag).Replace("THIEF", thief.Tag).Replace("TOKEN", thief.Token);
        Assert.NotEqual(victim.Tag, (await LogIn("phone", claim)).Tag);
        Assert.Equal(victim.Tag, (await LogIn("phone", Secret)).Tag);
        Assert.Equal(victim.Tag, (await LogIn("", $""","usertag":"{victim.Tag}","token":"{victim.Token}" """)).Tag);

        // Of older games the name is all that there is. Who proves to be somebody else takes them nothing.
        if (!claim.Contains(thief.Tag) && !claim.Contains(Annie)) return;
        Assert.Equal(thief.Tag, (await LogIn("old phone", claim)).Tag);
        Assert.Equal(older.Tag, (await LogIn("old phone")).Tag);
    }

    /// <summary>Who knows somebody's name makes at home what each of the usual words would prove. The eleventh is the right one.</summary>
    [Theory]
    [InlineData("login")]
    [InlineData("link")]
    [InlineData("known")]
    [InlineData("friends")]
    [InlineData("authorization")]
    public async Task Nobody_finds_out_a_magic_word(string way)
    {
        Login ann = await LogIn("phone", Ann), thief = await LogIn("laptop");
        Assert.Equal(0, (long)(await Post("social.requestuserprofile", $$"""{"usertag":"{{ann.Tag}}"}""", thief.Session))["data"]!["facebookid"]!);
        for (int word = 67; word < 77; word++) Assert.False(await Opens($"{word}", $"word {word}"));
        Assert.False(await Opens("77", "of Ann"));
        Assert.Equal(ann.Tag, (await LogIn("tablet", Ann)).Tag);

        async Task<bool> Opens(string id, string token) => way switch
        {
            "login" => (await LogIn("", $""","usertag":"{thief.Tag}","token":"{thief.Token}","facebookid":"{id}","facebooktoken":"{token}" """)).Tag == ann.Tag,
            "link" => Status(await Post("link.service", $$"""{"service":"facebook","token":"{{token}}"}""", "Bearer " + thief.Token)) == "ok",
            "known" => (bool?)(await Post("link.known", $$"""{"facebookid":"{{id}}","facebooktoken":"{{token}}"}""", thief.Session))["data"]?["known"] == true,
            "authorization" => Status(await Post("state.check", login: $"Facebook {token};{id}")) == "ok",
            _ => await IsFriend(id),
        };

        async Task<bool> IsFriend(string id)
        {
            await Post("facebook.sendmyfriendlist", $$"""{"fbfriendidlist":["{{id}}"]}""", thief.Session);
            return (await Post("social.requestfriendlist", login: thief.Session))["data"]!["arrfriendinfo"]!.AsArray().Count > 0;
        }
    }

    [Fact]
    public async Task Sessions_end_and_who_comes_back_after_years_finds_his_game()
    {
        var player = await LogIn("phone", Secret);
        await Post("state.save", """{"state":{"coins":5},"previous":0}""", player.Session);
        Assert.Equal("ok", await Ask(player.Session));
        clock.Now += TimeSpan.FromDays(800);
        Assert.Equal("tokenexpire", await Ask(player.Session));
        string own = $""","usertag":"{player.Tag}","token":"{player.Token}" """;
        foreach (var found in (Login[])[await LogIn("phone", Secret), await LogIn("", own)])
            Assert.Equal(5, (int)(await Post("state.load", login: found.Session))["data"]!["state"]!["coins"]!);

        // A computer that loses its token with each start leaves no endless row of them.
        for (int start = 0; start < 150; start++)
        {
            clock.Now += TimeSpan.FromMinutes(1);
            Assert.Equal(player.Tag, (await LogIn("phone", Secret)).Tag);
        }
        Assert.NotEqual(player.Tag, (await LogIn("", own)).Tag);

        // Posts log in again when it is time, if they know the session.
        async Task<string> Ask(string session) => Status(await Post("state.check", login: session + " "));
    }

    [Fact]
    public async Task Nobody_gets_in_by_an_identity_alone_but_its_owner_may_renew_the_token()
    {
        const string renewed = ""","facebooktoken":"renewed","facebookid":"77" """;
        var ann = await LogIn("phone", Ann);
        Assert.NotEqual(ann.Tag, (await LogIn("laptop", renewed)).Tag);
        Assert.Equal(ann.Tag, (await LogIn("phone", renewed)).Tag);
        Assert.Equal(ann.Tag, (await LogIn("tablet", renewed)).Tag);
    }

    [Fact]
    public async Task A_removed_player_begins_anew()
    {
        var player = await LogIn("phone", Ann);
        await Post("state.save", """{"state":{"coins":5},"previous":0}""", player.Session);
        Assert.Equal("ok", Status(await Post("data.remove", """{"deviceid":"phone","facebookid":"77"}""", player.Session)));
        var thief = await LogIn("laptop", Ann.Replace("of Ann", "guessed"));

        Assert.Equal("tokenexpire", Status(await Post("state.load", login: player.Session)));
        var next = await LogIn("phone", Ann + $""","usertag":"{player.Tag}","token":"{player.Token}" """);
        Assert.NotEqual(player.Tag, next.Tag);
        Assert.NotEqual(thief.Tag, next.Tag);
        Assert.Equal(next.Tag, (await LogIn("tablet", Ann)).Tag);
        Assert.Null((await Post("state.load", login: next.Session))["data"]!["state"]);
    }
}
