/*
 * Checks how the server decides which player a login belongs to, and what others cannot reach. The
 * tests log in with a device secret, to which they may add a tag with its token or a social
 * network identity, and compare the tags of the players that come back. A login whose proof is
 * wrong does not fail in these tests but leads to another player, so most checks compare tags
 * instead of looking for an error. A successful login can also tie the device or identity to the
 * player, so the order of the logins within a test matters.
 */
namespace Hopreel.Tests.Server;

public class AccountTests : ServerTest
{
    /// <summary>
    /// Pieces of JSON that continue the body of a login, which is why they begin with a comma. The
    /// space at the end keeps the last quotation mark of the text apart from those that close the
    /// raw string.
    /// </summary>
    const string Ann = ""","facebooktoken":"of Ann","facebookid":"77" """,
        Annie = ""","facebooktoken":"of Annie","facebookid":"78" """;

    [Fact]
    public async Task A_login_finds_the_player_by_device_secret_token_or_social_network_identity()
    {
        // The server has not seen this secret before, so the login creates the player that the
        // later ones have to find.
        var first = await LogIn("phone");
        Assert.Equal(first.Tag, (await LogIn("phone")).Tag);

        // Does two things at once: tag and token lead the new phone to the player, and the
        // identity sent along becomes another way to them. The login from the tablet below depends
        // on the second.
        var byToken = await LogIn("new phone", $""","usertag":"{first.Tag}","token":"{first.Token}" """ + Ann);
        Assert.Equal((first.Tag, first.Token, "device"), (byToken.Tag, byToken.Token, byToken.Reason));
        // The token stays the same for the player here, while the new phone gets a session of its
        // own.
        Assert.NotEqual(first.Session, byToken.Session);

        var byNetwork = await LogIn("tablet", Ann);
        Assert.Equal((first.Tag, "facebook"), (byNetwork.Tag, byNetwork.Reason));
        // From now on, the tablet finds the player without the identity, too.
        Assert.Equal(first.Tag, (await LogIn("tablet")).Tag);
        // A wrong token does not make the login fail. The laptop simply gets another player.
        Assert.NotEqual(first.Tag, (await LogIn("laptop", $""","usertag":"{first.Tag}","token":"guessed" """)).Tag);
    }

    [Fact]
    public async Task Several_social_network_identities_can_lead_to_the_same_player()
    {
        var player = await LogIn("phone", Ann);
        // The phone is known by its secret already, so the second identity is added to its player
        // and does not replace the first.
        Assert.Equal(player.Tag, (await LogIn("phone", Annie)).Tag);
        foreach (string name in (string[])[Ann, Annie])
            Assert.Equal(player.Tag, (await LogIn("tablet of a friend", name)).Tag);
    }

    [Fact]
    public async Task An_identity_moves_to_the_player_who_links_it()
    {
        // Creates a player who owns the identity, so that the link below has to take it away from
        // somebody.
        var old = await LogIn("tablet", Ann);
        var player = await LogIn("phone");
        // This request proves who the player is with the lasting token after "Bearer", not with a
        // session.
        Assert.Equal("ok", Status(await Post("link.service", """{"service":"facebook","token":"of Ann"}""", "Bearer " + player.Token)));
        Assert.Equal(player.Tag, (await LogIn("laptop", Ann)).Tag);
        // The previous owner loses only the identity. Their tablet still finds their game by its
        // secret.
        Assert.Equal(old.Tag, (await LogIn("tablet")).Tag);
    }

    /// <summary>The game sends the name from the social network after each login.</summary>
    [Fact]
    public async Task The_name_from_the_social_network_does_not_replace_one_that_the_player_has_chosen()
    {
        var player = await LogIn("phone", Ann);
        // The server answers with the name that now counts. Nobody has chosen one yet, so it is
        // the one from the network.
        Assert.Equal("Ann", await SendNetworkName());
        await Post("social.saveusernick", """{"nick":"Queen"}""", player.Session);
        Assert.Equal("Queen", await SendNetworkName());

        async Task<string> SendNetworkName() =>
            (string)(await Post("facebook.myinfo", """{"facebookid":"77","first_name":"Ann"}""", player.Session))["data"]!["gameName"]!;
    }

    /// <summary>Others may know a device id and a tag: the game shows both in its settings, and players send them to support.</summary>
    [Theory]
    [InlineData("")]
    [InlineData(""","devicesecret":"7" """)]
    [InlineData(""","usertag":"VICTIM","token":"guessed" """)]
    [InlineData(""","usertag":"VICTIM","token":"TOKEN" """)]
    [InlineData(Annie)]
    public async Task A_device_id_or_tag_does_not_give_others_access_to_its_owners_game(string claim)
    {
        const string deviceId = ""","deviceid":"7" """;
        // The thief is a real player with an identity and a valid token, so the claims can also
        // combine the victim's tag with a token that is right for somebody else.
        Login victim = await LogIn("phone", deviceId),
            thief = await LogIn("laptop", Annie);
        // VICTIM and TOKEN stand in the test data because attributes take only constants, while
        // tags and tokens exist only after the logins. The claims are, in order: no proof, the
        // device id used as the secret, a guessed token, another player's token, and another
        // player's identity.
        Assert.NotEqual(victim.Tag, (await LogIn("", deviceId + claim.Replace("VICTIM", victim.Tag).Replace("TOKEN", thief.Token))).Tag);
        // The failed claim must not have changed anything for the owner, who still gets in with
        // the secret alone, or with tag and token alone.
        Assert.Equal(victim.Tag, (await LogIn("phone", deviceId)).Tag);
        Assert.Equal(victim.Tag, (await LogIn("", $""","usertag":"{victim.Tag}","token":"{victim.Token}" """)).Tag);
    }

    /// <summary>
    /// Somebody who knows a player's name in the guest book can compute the id and the token for each common magic word (password). Here, the
    /// last is the right one, but only thirty can be tried per day.
    /// </summary>
    [Theory]
    [InlineData("login")]
    [InlineData("link")]
    [InlineData("known")]
    [InlineData("friends")]
    [InlineData("authorization")]
    public async Task A_social_network_password_cannot_be_guessed(string method)
    {
        Login ann = await LogIn("phone", Ann),
            thief = await LogIn("laptop");
        // The profile that others can request shows 0 in place of the network id, so it does not
        // give away the id that a guess needs.
        Assert.Equal(0, (long)(await Post("social.requestuserprofile", $$"""{"usertag":"{{ann.Tag}}"}""", thief.Session))["data"]!["facebookid"]!);
        // Tries the ids 47 to 76, which makes exactly thirty wrong guesses. The right pair with id
        // 77 is then the thirty-first and is refused although it is correct.
        for (int word = 47; word < 77; word++)
            Assert.False(await IsAccepted($"{word}", $"word {word}"));
        Assert.False(await IsAccepted("77", "of Ann"));
        // Using up the guesses must not lock out the owner, who can sign in on a new device on the
        // same day.
        Assert.Equal(ann.Tag, (await LogIn("tablet", Ann)).Tag);
        // On the next day, the player can sign in again.
        clock.Now += TimeSpan.FromDays(1);
        // Only three of the methods accept the right pair at all. For "friends" and
        // "authorization" the expected answer is still false on the next day, so these two do not
        // confirm a guess even when tries are left.
        Assert.Equal(method is "login" or "link" or "known", await IsAccepted("77", "of Ann"));

        // Sends one guess in the way under test and reduces the answer to yes or no. For "login",
        // yes means that the server answered with Ann's tag: the thief sends their own tag and
        // token too, so without a right guess the answer has another tag or none.
        async Task<bool> IsAccepted(string id, string token) =>
            method switch
            {
                "login" => (string?)
                    (
                        await Post(
                            "link.login.v3",
                            $$"""{"usertag":"{{thief.Tag}}","token":"{{thief.Token}}","facebookid":"{{id}}","facebooktoken":"{{token}}"}"""
                        )
                    )["data"]?["usertag"] == ann.Tag,
                "link" => Status(await Post("link.service", $$"""{"service":"facebook","token":"{{token}}"}""", "Bearer " + thief.Token)) == "ok",
                "known" => (bool?)(await Post("link.known", $$"""{"facebookid":"{{id}}","facebooktoken":"{{token}}"}""", thief.Session))["data"]?["known"]
                    == true,
                "authorization" => Status(await Post("state.check", login: $"Facebook {token};{id}")) == "ok",
                _ => await IsFriend(id),
            };

        // Names the id as a friend without any token, then looks whether the friend list has
        // gained an entry. The thief has no other friends, so any entry would confirm the id.
        async Task<bool> IsFriend(string id)
        {
            await Post("facebook.sendmyfriendlist", $$"""{"fbfriendidlist":["{{id}}"]}""", thief.Session);
            return (await Post("social.requestfriendlist", login: thief.Session))["data"]!["arrfriendinfo"]!.AsArray().Count > 0;
        }
    }

    [Fact]
    public async Task Sessions_expire_but_a_player_who_returns_after_years_finds_their_game()
    {
        var player = await LogIn("phone");
        await Post("state.save", """{"state":{"coins":5},"previous":0}""", player.Session);
        Assert.Equal("ok", await StatusOf(player.Session));
        clock.Now += TimeSpan.FromDays(800);
        Assert.Equal("tokenexpire", await StatusOf(player.Session));
        // Tag and token do not expire with the session. They must lead back to the saved game just
        // as the device secret does.
        string proof = $""","usertag":"{player.Tag}","token":"{player.Token}" """;
        foreach (var found in (Login[])[await LogIn("phone"), await LogIn("", proof)])
            Assert.Equal(5, (int)(await Post("state.load", login: found.Session))["data"]!["state"]!["coins"]!);

        // A computer that loses its token at each start gets a new one each time. Only the most recently used ones are kept.
        for (int start = 0; start < 150; start++)
        {
            // Moves the clock between the logins, so that it is clear which tokens were used most
            // recently.
            clock.Now += TimeSpan.FromMinutes(1);
            Assert.Equal(player.Tag, (await LogIn("phone")).Tag);
        }
        // The token in the proof was last used before the 150 logins, so it is no longer among
        // those kept. The device secret has worked all the time.
        Assert.NotEqual(player.Tag, (await LogIn("", proof)).Tag);

        // Post renews sessions that it knows before they expire. The space keeps it from recognising this one.
        async Task<string> StatusOf(string session) => Status(await Post("state.check", login: session + " "));
    }

    [Fact]
    public async Task An_identity_gives_no_access_without_its_network_token_which_the_owner_can_renew()
    {
        const string renewed = ""","facebooktoken":"renewed","facebookid":"77" """;
        var ann = await LogIn("phone", Ann);
        // The laptop has to try before the phone does. Until the owner has used the new token, it
        // is just a wrong one for this id.
        Assert.NotEqual(ann.Tag, (await LogIn("laptop", renewed)).Tag);
        // The phone is recognised by its secret, and that allows it to replace the token of the
        // identity. After that, the new token also works on a tablet that the server has not seen
        // before.
        Assert.Equal(ann.Tag, (await LogIn("phone", renewed)).Tag);
        Assert.Equal(ann.Tag, (await LogIn("tablet", renewed)).Tag);
    }

    [Fact]
    public async Task A_player_who_deletes_a_game_that_has_another_name_too_only_loses_their_own_name_for_it()
    {
        var player = await LogIn("phone", Ann);
        await LogIn("phone", Annie);
        await Post("data.remove", """{"deviceid":"phone","facebookid":"78"}""", player.Session);
        // This login also ties the laptop to the player, which matters for the last check of the
        // test.
        Assert.Equal(player.Tag, (await LogIn("laptop", Ann)).Tag);
        Assert.NotEqual(player.Tag, (await LogIn("tablet", Annie)).Tag);
        await Post("data.remove", """{"deviceid":"phone","facebookid":"77"}""", player.Session);
        // With the last name gone, neither the identity nor the laptop's secret, which both led to
        // the player before, finds them any more.
        Assert.NotEqual(player.Tag, (await LogIn("laptop", Ann)).Tag);
    }

    [Fact]
    public async Task After_a_player_is_deleted_the_next_login_creates_a_new_player()
    {
        var player = await LogIn("phone", Ann);
        await Post("state.save", """{"state":{"coins":5},"previous":0}""", player.Session);
        // Somebody else who shares the phone, signed in or not, cannot delete the player.
        foreach (string other in (string[])["", "78"])
            await Post("data.remove", $$"""{"deviceid":"phone","facebookid":"{{other}}"}""", player.Session);
        Assert.Equal(5, (int)(await Post("state.load", login: player.Session))["data"]!["state"]!["coins"]!);
        Assert.Equal("ok", Status(await Post("data.remove", """{"deviceid":"phone","facebookid":"77"}""", player.Session)));
        // Comes between the deletion and the owner's return, with the right id but a wrong token.
        // It must not reserve the identity that has just become free, as the checks below confirm.
        var thief = await LogIn("laptop", Ann.Replace("of Ann", "guessed"));

        Assert.Equal("tokenexpire", Status(await Post("state.load", login: player.Session)));
        // Sends every proof that used to work: secret, identity, tag and token. None of them may
        // bring the deleted player back.
        var next = await LogIn("phone", Ann + $""","usertag":"{player.Tag}","token":"{player.Token}" """);
        Assert.NotEqual(player.Tag, next.Tag);
        Assert.NotEqual(thief.Tag, next.Tag);
        Assert.Equal(next.Tag, (await LogIn("tablet", Ann)).Tag);
        // The new player starts without a saved state, so the 5 coins are really gone.
        Assert.Null((await Post("state.load", login: next.Session))["data"]!["state"]);
    }
}
