namespace Hopreel.Tests.Server;

public class AccountTests : ServerTest
{
    const string Ann = ""","facebooktoken":"of Ann","facebookid":"77" """, Annie = ""","facebooktoken":"of Annie","facebookid":"78" """;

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

        Assert.Equal("ok", Status(await Post("state.check", login: "Facebook of Ann;77")));
        Assert.Equal("tokenexpire", Status(await Post("state.check", login: "Facebook of Bob;77")));
        Assert.Equal("tokenexpire", Status(await Post("state.load", login: "Facebook of Ann;77")));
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
