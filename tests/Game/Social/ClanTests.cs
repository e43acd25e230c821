/*
 * Tests the life of a clan as the player sees it: finding, joining, founding, editing, leaving,
 * removal and inheritance, with the price of a new clan followed through failures and restarts.
 * Start opens a game with a fresh ResponseLosingConnection and, if asked, a set number of coins;
 * FoundClan then fills in the form and confirms the price. Tests cut, lose or hold chosen
 * responses to fix the order in which the game learns things. AskElsewhere acts on the server as
 * other players, and JoinElsewhere as the player on a second computer.
 */
using System.Text.Json.Nodes;
using Hopreel.Game.Net;
using Hopreel.Game.Shop.Offers;
using Hopreel.Game.Social.Clans;
using Hopreel.Game.Social.Clans.Chat;
using Hopreel.Game.Social.Players;
using Hopreel.Game.Social.Ranks;
using Hopreel.Tests.Game.Net;

namespace Hopreel.Tests.Game.Social;

public sealed class ClanTests : OnlineGameTest
{
    const int Price = 50_000;

    /// <summary>
    /// Replaced by Start, so what a test sets here must be set after its game has started.
    /// </summary>
    ResponseLosingConnection connection = new();

    static OwnProfile Me => OwnProfile.Instance;

    /// <summary>
    /// Searches the tree anew at each use, so conditions in WaitFor see rows that have just
    /// arrived.
    /// </summary>
    static List<UISearchClanItem> Clans => App.Root.GetAllInChildren<UISearchClanItem>();

    /// <summary>
    /// A new player has not passed level 1, so the value 1 shows the closed page and 0 the search.
    /// </summary>
    [Theory]
    [InlineData(1, "clan.closed", "clan.find")]
    [InlineData(0, "clan.find", "clan.closed")]
    public void Clans_open_above_their_level_and_the_tab_explains_this_before(int level, string shown, string hidden)
    {
        using var game = Start(opensAbove: level);
        game.Choose("Tab.Clan");
        Assert.NotNull(game.Find(shown));
        Assert.Null(game.Find(hidden));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_player_without_a_name_enters_one_and_then_joins_a_clan_once_despite_more_taps()
    {
        using var game = Start();
        game.Choose("Tab.Clan").WaitFor(() => Clans.Count > 3);
        var row = Clans[0];
        string clan = row.Name;
        game.Tap(row.Find("clan.join")!).Step(1);
        // Closing the question for a name gives up joining, so the player must still be without a
        // clan.
        game.Press(Key.Escape).Step(1);
        Assert.Equal("", Me.Profile.clantag);

        game.Tap(row.Find("clan.join")!).Step(1);
        game.Type("Zoë");
        // Enter confirms the name and continues joining. The click that follows goes straight to
        // the row's button and must not join a second time.
        game.Press(Key.Enter);
        ((Button)row.Find("clan.join")!).Click();
        // The row's name is the clan's code, so this also checks that the tapped clan is the one
        // joined.
        game.WaitFor(() => Me.Clan?.clantag == clan && game.Find("clan.chat") != null).Step(1);
        Assert.False(game.IsOpen("LostConnection"));
        Assert.Equal("Zoë", Me.Profile.nick);

        game.Choose("clan.people").WaitFor(() => App.Root.GetAllInChildren<UIClanMemberItem>().Count > 3);
        game.Choose("LeaveClan").Choose("Button.Yes").WaitFor(() => game.Find("clan.find") != null);
        Assert.Equal("", Me.Profile.clantag);
        Assert.Empty(game.Errors);
    }

    /// <summary>
    /// Four letters are enough and three are not. Apostrophes, the zero-width space and the
    /// direction mark do not count as letters, and a non-breaking space at the end is trimmed.
    /// </summary>
    [Theory]
    [InlineData("Moles", 0)]
    [InlineData("Mole", 0)]
    [InlineData("Mole\u00a0", 0)]
    [InlineData("\u202eMol\u200b", Price)]
    [InlineData("Mol", Price)]
    [InlineData("Mol'", Price)]
    [InlineData("''''", Price)]
    public void Coins_for_a_clan_are_taken_only_if_its_name_is_accepted(string name, int left)
    {
        // The player has exactly the price, so an accepted name leaves 0 coins and a refused one
        // leaves the full price.
        using var game = Start(coins: Price);
        FoundClan(game, name);
        // Success has a condition to wait for. A refusal leaves nothing to wait for, so the game
        // gets a second in which it could wrongly take the coins.
        if (left == 0)
            game.WaitFor(() => Me.Clan?.name == name.Trim());
        else
            game.Step(1);
        Assert.Equal((left, left == 0), (GameHost.Game.GetCoins(), Me.Clan != null));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void After_joining_a_clan_its_chat_opens_once_the_clan_data_has_arrived_and_the_player_can_try_again_until_then()
    {
        using var game = Start();
        // The player becomes a member, but the data about the clan is lost, so the chat has
        // nothing to show yet.
        connection.Loses = "social.requestclaninfo";
        var joining = GameServer.Instance.PostJoinOrLeftClan("CLOVER", join: true);
        game.WaitFor(() => joining.IsDone && connection.HasLost);
        game.Choose("Tab.Clan").Step(1);
        Assert.Null(game.Find("clan.chat.ask"));
        game.WaitFor(() => game.Find("LostConnectionPopup.TryAgain") != null);
        connection.Loses = "nothing";
        // The same window must recover in place, without being closed and opened again.
        game.Choose("LostConnectionPopup.TryAgain").Step(1);
        Assert.NotNull(game.Find("clan.chat.ask"));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void After_leaving_the_clan_from_the_own_profile_that_profile_leads_to_other_clans()
    {
        using var game = Start();
        GameServer.Instance.PostJoinOrLeftClan("CLOVER", join: true);
        game.WaitFor(() => Me.Clan != null).Choose("Tab.Clan");
        UIUserProfilePopup.OpenOwn();
        game.Step(1);
        game.Choose("Clan").Choose("LeaveClan").Choose("Button.Yes").WaitFor(() => game.Find("Profile.FindClan") != null).Step(1);
        game.Choose("Profile.FindClan");
        // The window names are joined by a bar. The profile must be gone, leaving the clan window
        // above the game.
        Assert.Equal("MyClanPopup|GameUI", UIMainController.Instance.GetAllActiveWindowNameId());
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Joining_a_clan_works_even_if_the_response_is_lost()
    {
        using var game = Start();
        Me.Rename("Zoë");
        game.Choose("Tab.Clan").WaitFor(() => Clans.Count > 3);
        // The server has made the player a member, but the game does not hear of it. It must find
        // out by itself instead of showing an error.
        connection.Loses = "social.clanjoinleft";
        game.Tap(Clans[0].Find("clan.join")!);
        game.WaitFor(() => game.Find("clan.chat") != null);
        game.Step(1);
        Assert.False(game.IsOpen("LostConnection"));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_failed_clan_request_can_be_repeated_with_one_tap()
    {
        // Twice the price is enough to pay for a clan twice, so a double charge would show as 0
        // coins at the end instead of 50,000.
        using var game = Start(coins: 2 * Price);
        Me.Rename("Zoë");
        game.Choose("Tab.Clan").WaitFor(() => Clans.Count > 3);
        FailAndRepeat(() => game.Tap(Clans[0].Find("clan.join")!)).WaitFor(() => Me.Clan != null && game.Find("clan.chat") != null).Step(1);
        game.Choose("clan.people").WaitFor(() => App.Root.GetAllInChildren<UIClanMemberItem>().Count > 3);
        FailAndRepeat(() => game.Choose("LeaveClan").Choose("Button.Yes")).WaitFor(() => Me.Profile.clantag == "" && game.Find("clan.find") != null).Step(1);
        UIMainController.Instance.CloseAllWindowByEscape();
        game.Step(1);
        FailAndRepeat(() => FoundClan(game, "Moles")).WaitFor(() => Me.Clan?.name == "Moles");
        Assert.Equal(Price, GameHost.Game.GetCoins());
        Assert.Empty(game.Errors);

        // Begins an action while the connection is cut, waits for the error, and repeats the
        // action with Accept once the connection works. The game is returned so that the caller
        // can wait for its own sign of success.
        GameHost FailAndRepeat(Action begin)
        {
            connection.IsCut = true;
            begin();
            game.WaitFor(() => game.IsOpen("LostConnection"));
            connection.IsCut = false;
            return game.Choose("Accept");
        }
    }

    [Fact]
    public void Joining_a_clan_does_not_interrupt_a_player_who_has_stopped_waiting_for_it()
    {
        using var game = Start();
        Me.Rename("Zoë");
        game.Choose("Tab.Clan").WaitFor(() => Clans.Count > 3);
        var release = new TaskCompletionSource();
        connection.Holds = ("social.clanjoinleft", release.Task);
        // After nine seconds the waiting screen offers to go on without the response.
        game.Tap(Clans[0].Find("clan.join")!).Step(9);
        game.Choose("WaitBackground.GoOn").Choose("Close");
        release.SetResult();
        // The joining still succeeds in the background, but must not open a window over what the
        // player is doing now.
        game.WaitFor(() => Me.Clan != null).Step(1);
        Assert.False(game.IsOpen("MyClanPopup"));
        game.Choose("Tab.Clan");
        Assert.NotNull(game.Find("clan.chat"));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_player_who_stops_waiting_for_a_new_clan_is_not_made_to_wait_again()
    {
        using var game = Start(coins: Price);
        // Founding first asks for the player's profile and then creates the clan. One gate for
        // each request lets the test look at the game between the two.
        TaskCompletionSource profile = new(),
            founding = new();
        connection.Holds = ("social.requestuserprofile", profile.Task);
        ClanActions.Instance.StartFounding(new() { name = "Moles" });
        game.WaitFor(() => connection.IsHolding).Step(9);
        game.Choose("WaitBackground.GoOn");
        // The first founding goes on although the player no longer waits for it, so a second one
        // is refused with a message.
        ClanActions.Instance.StartFounding(new() { name = "Rats" });
        Assert.True(Says(Language.Get("clan.busy")));
        (connection.Holds, connection.IsHolding) = (("social.clancreate", founding.Task), false);
        profile.SetResult();
        // IsHolding was reset with the new hold, so this waits for the creating request and not
        // for the profile that was just released.
        game.WaitFor(() => connection.IsHolding).Step(1);
        Assert.False(game.IsOpen("WaitBackground"));
        founding.SetResult();
        game.WaitFor(() => Me.Clan?.name == "Moles").Step(1);
        Assert.Equal((0, false), (GameHost.Game.GetCoins(), game.IsOpen("MyClanPopup")));
        Assert.Empty(game.Errors);
    }

    /// <summary>
    /// The player lacks one coin. With 0 bought the price stays out of reach and 49,999 coins are
    /// left; with 1 bought the clan is founded and nothing is left.
    /// </summary>
    [Theory, InlineData(0), InlineData(1)]
    public void Founding_a_clan_without_enough_coins_opens_the_shop_first(int bought)
    {
        using var game = Start(coins: Price - 1);
        FoundClan(game, "Moles");
        game.Step(1);
        Assert.True(game.IsOpen("BankShopPopup"));
        GameHost.Game.AddRewardCoins(bought);
        // Closing the shop continues the founding that opened it, so the button is not tapped
        // again.
        game.Choose("Close");
        AgreeToPrice(game);
        if (bought == 0)
            game.Step(1);
        else
            game.WaitFor(() => Me.Clan != null);
        Assert.Equal((1 - bought) * (Price - 1), GameHost.Game.GetCoins());
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_player_who_buys_the_missing_coins_founds_their_clan_without_another_tap()
    {
        using var game = Start(coins: Price - 1);
        FoundClan(game, "Moles");
        game.Step(1).Tap("coins_sack").Step(1);
        // Escape closes the shop after the purchase. What the player entered before must still be
        // used, as the form is not touched again.
        game.Tap("Store.Buy").Step(3).Press(Key.Escape);
        game.WaitFor(() => Me.Clan?.name == "Moles");
        Assert.Empty(game.Errors);
    }

    /// <summary>
    /// One case founds through the form and the other calls StartFounding directly, as both ways
    /// must accept coins that have not landed.
    /// </summary>
    [Theory, InlineData(true), InlineData(false)]
    public void Coins_that_are_still_flying_to_their_counter_pay_for_a_clan(bool isRetry)
    {
        using var game = Start(coins: 0);
        Me.Rename("Zoë");
        game.Choose("Tab.Clan").Choose("clan.new");
        game.Find<TextField>("ClanName").Text = "Moles";
        // The reward is pending and its coins are in the air, so the counter alone would show too
        // little for the price.
        UIAnimationAssistant.main.Fly(GameHost.Game.AddPendingReward(Goods.Coins, Price));
        if (isRetry)
            ClanActions.Instance.StartFounding(new() { name = "Moles" });
        else
            game.Find<Button>("clan.found").Click();
        AgreeToPrice(game);
        // Three more seconds let the coins land. They are already spent, so the counter must end
        // at 0.
        game.WaitFor(() => Me.Clan?.name == "Moles").Step(3);
        Assert.Equal(0, GameHost.Game.GetCoins());
    }

    [Fact]
    public void A_player_is_asked_for_a_name_only_if_they_can_pay_for_the_clan()
    {
        using var game = Start(coins: Price - 1);
        game.Choose("Tab.Clan").Choose("clan.new").Choose("ClanName").Type("Moles").Press(Key.Enter).Type("We dig.").Press(Key.Enter).Step(1);
        // Entering the description does not found the clan yet.
        Assert.False(game.IsOpen("BankShopPopup"));
        game.Choose("clan.found").Step(1);
        // The coins are checked before the name. A player who cannot pay would otherwise enter a
        // name for nothing.
        Assert.True(game.IsOpen("BankShopPopup"));
        game.Choose("Close").Step(1);
        Assert.Equal("MyClanPopup|GameUI", UIMainController.Instance.GetAllActiveWindowNameId());
        GameHost.Game.AddRewardCoins(1);
        game.Choose("clan.found").Step(1);
        // The missing coin is there now and the player was not renamed beforehand, so the next
        // obstacle is the question for a name.
        Assert.True(game.IsOpen("UserInput"));
    }

    [Fact]
    public void The_form_for_a_new_clan_keeps_what_the_player_has_entered_while_another_window_is_open()
    {
        using var game = Start(coins: Price);
        game.Choose("Tab.Clan").Choose("clan.new").Choose("ClanName").Type("Moles").Press(Key.Enter).Type("We dig.").Press(Key.Enter);
        game.Find<DropDown>("Status").Selected = 1;
        // The same form object is read again after the windows have changed, so this fails if
        // opening it again clears the fields.
        var form = App.Root.GetInChildren<UIClanCreateModifyTab>()!;
        string badge = form.Badge;
        game.Choose("Tab.Leaderboard").Step(1);
        game.Choose("Tab.Clan").Choose("clan.new").Step(1);
        var kept = form.Entered;
        Assert.Equal(("Moles", "We dig.", badge, 1), (kept.name, kept.desc, kept.badge, game.Find<DropDown>("Status").Selected));
    }

    [Fact]
    public void Countries_with_a_marked_first_letter_are_listed_under_the_plain_one()
    {
        using var game = GameHost.StartOnMap(folder);
        Language.SwitchLanguage(LanguageCode.DE);
        var form = App.Root.Add(new UIClanCreateModifyTab());
        form.Show(null);
        // Sorting by character code would put Ä and Å after Z. Here they are ordered as A, so
        // Ägypten comes between Afghanistan and Albanien.
        Assert.Equal(["Afghanistan", "Ägypten", "Åland", "Albanien"], ((DropDown)form.Find("Country")!).Options.Take(4));
    }

    /// <summary>
    /// Full describes the number of members and is not a choice of the founder, so the form returns
    /// it as Open. Closed and the required level come back unchanged.
    /// </summary>
    [Theory, InlineData(ClanStatus.Open, ClanStatus.Open), InlineData(ClanStatus.Full, ClanStatus.Open), InlineData(ClanStatus.Closed, ClanStatus.Closed)]
    public void Saving_a_clan_without_changes_keeps_who_may_join(ClanStatus shown, ClanStatus saved)
    {
        using var game = GameHost.StartOnMap(folder);
        var form = App.Root.Add(new UIClanCreateModifyTab());
        form.Show(new() { status = (int)shown, requiredlevel = 20 });
        Assert.Equal((saved, 20), ((ClanStatus)form.Entered.status, form.Entered.requiredlevel));
    }

    /// <summary>
    /// The player has reached level 5, so a required 5 admits them and 6 does not. The founder gets
    /// past both the closed status and the level, but not past a full clan.
    /// </summary>
    [Theory]
    [InlineData(false, ClanStatus.Open, 5, null)]
    [InlineData(false, ClanStatus.Open, 6, "clan.statuspasslevel")]
    [InlineData(false, ClanStatus.InviteOnly, 5, "clan.statusinviteonly")]
    [InlineData(false, ClanStatus.Closed, 5, "clan.statusclose")]
    [InlineData(true, ClanStatus.Closed, 6, null)]
    [InlineData(true, ClanStatus.Full, 6, "clan.statusfull")]
    public void A_player_reads_why_they_cannot_join_a_clan_and_only_its_founder_can_return_to_a_closed_one(
        bool isFounder,
        ClanStatus status,
        int level,
        string? refusal
    )
    {
        using var game = GameHost.StartOnMap(folder, prepare: () => ResourceManager.GetGameSettings().ClanOpenMatch3Level = 0);
        StorageController.Progress.HighestLevel = 5;
        var clan = new ClanInfoS
        {
            status = (int)status,
            requiredlevel = level,
            foundertag = isFounder ? AppUtils.GetUserTag() : "MAPLE",
        };
        // The level is passed for each refusal, so the text that names it can be compared in the
        // same way as the others.
        Assert.Equal(refusal == null ? null : Language.Get(refusal, level), ClanActions.GetJoinRefusal(clan));
    }

    /// <summary>
    /// The two cases place the other joining before and after the game's check of the profile. In
    /// the first the price need not be taken; in the second it is taken and must come back.
    /// </summary>
    [Theory, InlineData(false), InlineData(true)]
    public void A_clan_that_the_server_refuses_costs_nothing(bool hasPaid)
    {
        using var game = Start(coins: Price);
        // Meanwhile the player joins another clan on another computer, perhaps just after this game has seen that they are in none, and takes the price.
        var check = new TaskCompletionSource();
        if (hasPaid)
        {
            // The hold is set just before the tap, so it catches the check that belongs to
            // founding and not an earlier request for the profile.
            FoundClan(game, "Moles", meanwhile: () => connection.Holds = ("social.requestuserprofile", check.Task));
            game.WaitFor(() => connection.IsHolding);
            JoinElsewhere("CLOVER");
            check.SetResult();
            // Zero coins show that the game trusted the outdated answer and took the price, which
            // is the state this case needs.
            game.WaitFor(() => GameHost.Game.GetCoins() == 0);
        }
        else
            FoundClan(game, "Moles", meanwhile: () => JoinElsewhere("CLOVER"));
        game.WaitFor(() => Me.Clan?.clantag == "CLOVER");
        Assert.Equal(Price, GameHost.Owned(SoftCurrencyType.Coins));
    }

    [Fact]
    public void A_refused_clan_reserves_its_price_only_once_until_it_is_returned_and_each_later_clan_costs_the_price_again()
    {
        using var game = Start(coins: 2 * Price);
        // StartFounding skips the form and its check of the name, so the tab character reaches the
        // server and is refused there.
        ClanActions.Instance.StartFounding(new() { name = "\t" });
        game.WaitFor(() => game.IsOpen("LostConnection"));
        Assert.Equal(Price, GameHost.Game.GetCoins());
        game.Choose("Accept").WaitFor(() => game.IsOpen("LostConnection"));
        // The repeated attempt uses the price that is already reserved. A second reservation would
        // leave 0 coins.
        Assert.Equal(Price, GameHost.Game.GetCoins());
        // The game returns the price by itself, without another tap.
        game.WaitFor(() => GameHost.Game.GetCoins() == 2 * Price);

        ClanActions.Instance.StartFounding(new() { name = "Moles" });
        game.WaitFor(() => Me.Clan?.name == "Moles");
        Assert.Equal(Price, GameHost.Owned(SoftCurrencyType.Coins));
        GameServer.Instance.PostJoinOrLeftClan(Me.Clan!.clantag, join: false);
        game.WaitFor(() => Me.Clan == null);
        ClanActions.Instance.StartFounding(new() { name = "Rats" });
        game.WaitFor(() => Me.Clan?.name == "Rats");
        // Two clans were founded from 100,000 coins. The first payment must not count for the
        // second clan, so nothing is left.
        Assert.Equal(0, GameHost.Owned(SoftCurrencyType.Coins));
        Assert.Empty(game.Errors);
    }

    /// <summary>
    /// An old check, which still says that the player has no clan, arrives around a new founding.
    /// It must not lead the game to return the price of the new clan.
    /// </summary>
    [Theory, InlineData(false), InlineData(true)]
    public void A_clan_founded_while_the_game_checks_a_failed_attempt_is_paid_for(bool isResponseLost)
    {
        using var game = Start(coins: Price);
        // This refused attempt makes the game check whether a clan exists after all; that check is
        // then held back.
        ClanActions.Instance.StartFounding(new() { name = "\t" });
        game.WaitFor(() => game.IsOpen("LostConnection"));
        // The gates stand for the check after the failed attempt, the new founding, and the check
        // that follows if the founding's response is lost.
        TaskCompletionSource check = new(),
            founding = new(),
            nextCheck = new();
        connection.Holds = ("social.requestuserprofile", check.Task);
        game.WaitFor(() => connection.IsHolding);
        (connection.Holds, connection.IsHolding) = (("social.clancreate", founding.Task), false);
        ClanActions.Instance.StartFounding(new() { name = "Moles" });
        game.WaitFor(() => connection.IsHolding);
        if (isResponseLost)
        {
            // The response of the earlier check arrives when the game has given up waiting, but does not know yet that the clan exists.
            (connection.Loses, connection.Holds) = ("social.clancreate", ("social.requestuserprofile", nextCheck.Task));
            founding.SetResult();
            // The game has stopped waiting for the founding, but the held next check keeps it from
            // learning the outcome.
            game.WaitFor(() => !ClanActions.Instance.IsBusy);
        }
        // The outdated answer is released here, in one case during the new founding and in the
        // other just after it.
        check.SetResult();
        game.WaitForResponses();
        // In the lost case this gate is already open, and SetResult would throw on a second call.
        founding.TrySetResult();
        nextCheck.SetResult();
        game.WaitFor(() => Me.Clan?.name == "Moles").Step(1);
        Assert.Equal(0, GameHost.Owned(SoftCurrencyType.Coins));
    }

    /// <summary>
    /// With a kill, the second game starts from a copy made while the payment was open. Without
    /// one, the same game first settles and then restarts from its own data. Both must end with 100
    /// coins.
    /// </summary>
    [Theory, InlineData(false), InlineData(true)]
    public void A_clan_is_paid_for_once_if_the_response_is_lost_even_after_a_kill(bool isKilled)
    {
        string data = Path.Combine(folder, "player");
        using (var game = Start(coins: Price + 100, data: data))
        {
            connection.Loses = "social.clancreate";
            FoundClan(game, "Moles");
            game.WaitFor(() => connection.HasLost);
            // The price is held back, so the player cannot spend it meanwhile.
            Assert.Equal(100, GameHost.Game.GetCoins());
            // A killed game sends nothing more.
            connection.IsCut = isKilled;
            // The copy is made while the game runs, so it contains what a sudden end would leave
            // and nothing that closing the game would add.
            if (isKilled)
                data = CopyAfterKill(data);
            else
                game.WaitFor(() => GameHost.Game.GetCoins() == 100);
        }
        using (var game = Start(data: data))
        {
            game.WaitFor(() => Me.Clan?.name == "Moles" && GameHost.Game.GetCoins() == 100);
            // Another profile that names the new clan must not make the game take the price again.
            GameServer.Instance.RequestUserProfile(AppUtils.GetUserTag());
            game.App.Step(1);
            Assert.Equal(100, GameHost.Game.GetCoins());
        }
    }

    [Fact]
    public void The_founder_can_close_the_clan_to_new_members_and_its_name_stays()
    {
        using var game = Start(coins: Price);
        FoundClan(game, "Moles");
        game.WaitFor(() => Me.Clan != null).Step(1);
        game.Choose("clan.people").Choose("EditClan");
        // The second choice in the list is Closed, as the saved status shows.
        game.Find<DropDown>("Status").Selected = 1;
        game.Choose("clan.save").WaitFor(() => Me.Clan?.status == (int)ClanStatus.Closed);
        Assert.Equal("Moles", Me.Clan!.name);
        // Being in a clan is enough for the team gift to be offered, even if the clan is closed.
        Assert.True(SpecialOffer.Conditions[SpecialOfferLocation.TeamGift]!());
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_tap_on_a_clan_opens_its_page_and_joining_a_full_clan_shows_the_reason()
    {
        using var game = Start();
        game.Choose("Tab.Leaderboard").Choose("Clans").WaitFor(() => App.Root.GetAllInChildren<UIGlobalRankClanItem>().Count > 3);
        // This clan is full, so its page opens as usual but joining is refused with a reason.
        App.Root.GetAllInChildren<UIGlobalRankClanItem>().Find(row => row.Name == "BIGTOP")!.Click();
        game.WaitFor(() => App.Root.GetAllInChildren<UIClanMemberItem>().Count > 3).Step(1);
        game.Choose("clan.join");
        Assert.Contains(Language.Get("clan.statusfull"), App.Root.GetAllInChildren<Label>().Select(label => label.Text));

        Me.Rename("Zoë");
        game.Choose("Button.Yes");
        Assert.False(game.IsOpen("ClanInfoPopup"));
        UIClanInfoPopup.Open(new() { clantag = "CLOVER" });
        game.WaitFor(() => App.Root.GetAllInChildren<UIClanMemberItem>().Count > 3).Step(1);
        game.Choose("clan.join").WaitFor(() => Me.Clan?.clantag == "CLOVER");
        game.Step(2);
        // Joining from a page above the leaderboard closes both and shows the player's own clan
        // instead.
        Assert.True(game.IsOpen("MyClanPopup") && !game.IsOpen("ClanInfoPopup") && !game.IsOpen("LeaderboardPopup"));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Joining_a_clan_that_has_just_ended_shows_the_reason()
    {
        using var game = Start();
        string clan = FoundElsewhere("Moles");
        Me.Rename("Zoë");
        UIClanInfoPopup.Open(new() { clantag = clan });
        game.WaitFor(() => App.Root.GetAllInChildren<UIClanMemberItem>().Count > 0).Step(1);
        // The friend is the last member, so leaving ends the clan while its page is still open in
        // the game.
        AskElsewhere("social.clanjoinleft", """{"join":false}""");
        // Accepts either window, so a wrong one fails at the assertion instead of running into a
        // timeout.
        game.Choose("clan.join").WaitFor(() => game.IsOpen("AlertWindowPopup") || game.IsOpen("LostConnection"));
        Assert.True(game.IsOpen("AlertWindowPopup") && Says(Language.Get("clan.gone")));
    }

    [Fact]
    public void A_new_clan_is_found_by_part_of_its_name_by_its_code_and_by_a_pasted_invitation()
    {
        using var game = Start();
        game.Choose("Tab.Clan").WaitFor(() => Clans.Count > 3);
        string code = FoundElsewhere("Élan Vital");
        // The words cover both parts of the name, a marked letter in lower case, the code in lower
        // case, and a whole invitation from which the code must be picked out.
        foreach (string wanted in (string[])["élan", "vital", code.ToLowerInvariant(), Language.Get("clan.invite.words", "Élan Vital", 8, $"#{code}")])
        {
            // An underscore must be taken literally; as an SQL wildcard it would match any letter.
            // The empty result also clears the list, so the single row found next belongs to the
            // new search.
            Search("Clov_");
            game.WaitFor(() => Clans.Count == 0);
            Search(wanted);
            game.WaitFor(() => Clans.Count == 1 && Clans[0].Name == code);
        }

        void Search(string text)
        {
            App.Clipboard.Text = text;
            // Selecting everything before pasting replaces the previous search text.
            game.Tap("Search").Press(Key.SelectAll).Press(Key.Paste).Tap("Find");
        }
    }

    [Fact]
    public void The_open_member_list_updates_when_members_join_or_are_removed()
    {
        using var game = Start(coins: Price);
        FoundClan(game, "Moles");
        game.WaitFor(() => Me.Clan != null).Step(1);
        game.Choose("clan.people");
        string friend = (string)AskElsewhere("social.clanjoinleft", $$"""{"clantag":"{{Me.Clan!.clantag}}","join":true}""")!["usertag"]!;
        // Rows are named after the member's tag, so finding the tag means that the row is there.
        // The count must change along with it.
        game.WaitFor(() => game.Find(friend) != null && Says("2/50"));
        AskElsewhere("social.saveusernick", """{"nick":"Ann"}""");
        game.WaitFor(() => Says("Ann")).Step(1);
        // Also waits for the server's data about the friend. If that arrived after the removal, it would name no clan.
        game.Choose(friend).WaitFor(() => game.Find("Profile.SendAway") != null && game.Find("Profile.Befriend") != null);
        // Holding the response keeps the removal open for as long as the test needs to tap again.
        // This connection replaces the one from Start for the rest of the test.
        var release = new TaskCompletionSource();
        var connection = new ResponseLosingConnection { Holds = ("clanmembermanage", release.Task) };
        UseServer(connection);
        game.Choose("Profile.SendAway").Choose("Button.Yes").WaitFor(() => connection.IsHolding);
        // Another tap while the request is open does not ask again.
        game.Choose("Profile.SendAway");
        // No second question may appear, since confirming it would send another removal.
        Assert.Null(game.Find("Button.Yes"));
        release.SetResult();
        game.WaitFor(() => game.Find(friend) == null && Says("1/50"));
        // Members of other clans cannot be removed.
        UIUserProfilePopup.Open(new() { usertag = "MAPLE" });
        game.WaitFor(() => game.Find("Profile.Befriend") != null);
        Assert.Null(game.Find("Profile.SendAway"));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void The_page_of_another_clan_counts_members_who_join_while_it_is_open()
    {
        using var game = Start();
        string clan = FoundElsewhere("Moles");
        UIClanInfoPopup.Open(new() { clantag = clan });
        game.WaitFor(() => Says("1/50"));
        // The friend is already in the clan as its founder, so a different player has to join.
        AskElsewhere("social.clanjoinleft", $$"""{"clantag":"{{clan}}","join":true}""", player: "another friend");
        game.WaitFor(() => Says("2/50"));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_member_removed_while_viewing_the_clan_sees_a_message_and_other_clans()
    {
        using var game = Start();
        string clan = FoundElsewhere("Moles");
        GameServer.Instance.PostJoinOrLeftClan(clan, join: true);
        game.WaitFor(() => Me.Clan != null).Choose("Tab.Clan").WaitFor(() => game.Find("clan.chat") != null);
        // The friend founded the clan and may therefore remove the player.
        AskElsewhere("social.clanmembermanage", $$"""{"clantag":"{{clan}}","usertag":"{{AppUtils.GetUserTag()}}","join":false}""");
        // The ban lasts three days and its countdown has just begun, so the text is compared with
        // three days less one second.
        game.WaitFor(() => Says(Language.Get("clan.sentaway", "Moles", Countdown.TimeText(3 * DateTimeUtils.SECONDS_IN_DAY - 1))) && Clans.Count > 3);
        game.Step(1).Tap("Button.Yes").Step(1);
        Assert.False(game.IsOpen("AlertWindowPopup"));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_member_removed_before_the_clan_data_arrived_sees_a_message()
    {
        var answers = new TaskCompletionSource();
        var connection = new ResponseLosingConnection { Holds = ("requestclaninfo", answers.Task) };
        using var game = Start();
        // The hold starts after the game is online, so it affects what the game asks about the
        // clan from here on.
        UseServer(connection);
        string clan = FoundElsewhere("Moles");
        GameServer.Instance.PostJoinOrLeftClan(clan, join: true);
        game.WaitFor(() => connection.IsHolding);
        AskElsewhere("social.clanmembermanage", $$"""{"clantag":"{{clan}}","usertag":"{{AppUtils.GetUserTag()}}","join":false}""");
        // The profile already names no clan while the data about the clan is still on its way. The
        // game must announce the removal even in this order.
        game.WaitFor(() => Me.Profile.clantag == "");
        answers.SetResult();
        game.WaitFor(() => Says(Language.Get("clan.sentaway.Title")));
        Assert.Empty(game.Errors);
    }

    /// <summary>
    /// A fresh removal mentions the ban of three days, and after four days the ban is over and must
    /// not be mentioned. In the last case the friend leaves, which makes the player the new leader.
    /// </summary>
    [Theory]
    [InlineData("social.clanmembermanage", "clan.sentaway.Title", 0, true)]
    [InlineData("social.clanmembermanage", "clan.sentaway.Title", 4, false)]
    [InlineData("social.clanjoinleft", "clan.inherited.Title", 0, false)]
    public void Removal_from_a_clan_or_inheriting_it_is_announced_at_each_start_until_closed(string decision, string title, int daysLater, bool isBanned)
    {
        string data = Path.Combine(folder, "player"),
            clan = FoundElsewhere("Moles");
        using (var game = Start(data: data))
        {
            GameServer.Instance.PostJoinOrLeftClan(clan, join: true);
            game.WaitFor(() => Me.Clan != null).Step(1);
            // The game closes right after this request, so the news has to be announced at the
            // next start.
            AskElsewhere(decision, $$"""{"clantag":"{{clan}}","usertag":"{{AppUtils.GetUserTag()}}","join":false}""");
        }
        clock.Now += TimeSpan.FromDays(daysLater);
        // At the first of these starts the player quits without closing the message.
        for (int start = 0; start < 2; start++)
        {
            using var game = Start(data: data);
            // After some days other windows open first.
            game.WaitFor(() => Says(Language.Get(title)) || CloseAll()).Step(9);
            string text = App.Root.GetAllInChildren<Label>().Find(static label => label.IsActiveInTree && label.Text.Contains("Moles"))!.Text;
            Assert.Equal(isBanned, text.Contains("3 days"));
            // The first start leaves the message open and so must not count as read; the second
            // one confirms it.
            if (start == 1)
                game.Choose("Button.Yes").Step(1);
        }
        using (var game = Start(data: data))
        {
            // Six seconds give the message time to open if it were still due.
            game.Step(6);
            Assert.False(game.IsOpen("AlertWindowPopup"));
            Assert.Empty(game.Errors);
        }
    }

    [Fact]
    public void A_player_who_inherits_a_clan_and_leaves_it_before_the_message_is_not_told_that_the_next_clan_is_theirs()
    {
        using var game = Start();
        string clan = FoundElsewhere("Moles");
        GameServer.Instance.PostJoinOrLeftClan(clan, join: true);
        game.WaitFor(() => Me.Clan != null);
        AskElsewhere("social.clanjoinleft", """{"join":false}""");
        // The server's regular news name the new leader.
        game.App.Step(300);
        game.WaitFor(() => Me.Clan!.foundertag == AppUtils.GetUserTag());
        GameServer.Instance.PostJoinOrLeftClan(clan, join: false);
        game.WaitFor(() => Me.Clan == null);
        GameServer.Instance.PostJoinOrLeftClan("CLOVER", join: true);
        game.WaitFor(() => Me.Clan != null);
        // The mark belongs to the clan that was left. If it stayed, the player would be told that
        // CLOVER is theirs.
        Assert.False(StorageController.Part<ProfileData>().hasInherited);
    }

    [Fact]
    public void A_new_clan_shows_its_invitation_code_until_the_first_member_joins()
    {
        using var game = Start(coins: Price);
        FoundClan(game, "Moles");
        game.WaitFor(() => game.Find("ClanTicket") != null).Step(3);
        game.Choose("ClanTicket");
        // A tap on the ticket copies the bare code. The button below copies a whole invitation,
        // from which the code must be readable again.
        Assert.Equal(Me.Clan!.clantag, App.Clipboard.Text);
        game.Step(3);
        game.Choose("invite.copy");
        Assert.Equal(Me.Clan.clantag, Links.ExtractCode(App.Clipboard.Text));
        AskElsewhere("social.clanjoinleft", $$"""{"clantag":"{{Me.Clan.clantag}}","join":true}""");
        // The ticket is needed until someone has joined; then the chat shows its news instead.
        game.WaitFor(() => game.Find("ClanTicket") == null && App.Root.GetAllInChildren<UIClanChatNewsItem>().Exists(static row => row.IsActiveInTree));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Before_leaving_the_founder_is_told_whether_the_clan_ends_or_who_inherits_it()
    {
        using var game = Start(coins: Price);
        FoundClan(game, "Moles");
        game.WaitFor(() => Me.Clan != null).Step(1);
        game.Choose("clan.people").Choose("LeaveClan");
        // Without another member the clan ends when its founder leaves, so the question must say
        // so.
        Assert.True(Says(Language.Get("clan.LeftClanDesc.Alone")));
        game.Choose("Button.No");
        // The friend takes a name before joining, so the heir can be named as soon as the clan's
        // data arrives.
        AskElsewhere("social.saveusernick", """{"nick":"Ann"}""");
        AskElsewhere("social.clanjoinleft", $$"""{"clantag":"{{Me.Clan!.clantag}}","join":true}""");
        game.WaitFor(() => Me.Clan!.heirnick == "Ann");
        // The same is true right after the founder has changed the clan.
        game.Choose("EditClan").Choose("clan.save").WaitFor(() => !game.IsOpen("ClanEditPopup")).Step(1);
        game.Choose("LeaveClan");
        Assert.True(Says(Language.Get("clan.LeftClanDesc.Heir", "Ann")));
        Assert.Empty(game.Errors);
    }

    /// <summary>
    /// The result lets this stand in a condition for WaitFor: it closes the open windows and
    /// reports that the wait is not over.
    /// </summary>
    static bool CloseAll()
    {
        UIMainController.Instance.CloseAllWindowByEscape();
        return false;
    }

    /// <summary>
    /// Compares the whole text of visible labels, so a longer text that merely contains the words
    /// does not count.
    /// </summary>
    static bool Says(string text) => App.Root.GetAllInChildren<Label>().Any(label => label.IsActiveInTree && label.Text == text);

    /// <summary>A friend founds a clan. Returns its code.</summary>
    string FoundElsewhere(string name) => (string)AskElsewhere("social.clancreate", $$$"""{"claninfo":{"name":"{{{name}}}"}}""")!["clantag"]!;

    /// <summary>Sends a request as a friend of the player. Returns the data of the response.</summary>
    JsonNode? AskElsewhere(string path, string body, string player = "friend") => Post(path, body, LogIn(player).Result.Session).Result["data"];

    /// <summary>
    /// Uses a login of the player and not of the friend, as a second computer would. Wait makes
    /// sure that the server is done before the test goes on.
    /// </summary>
    void JoinElsewhere(string clan) => Post("social.clanjoinleft", $$"""{"clantag":"{{clan}}","join":true}""", LogInHere().Session).Wait();

    /// <summary>
    /// Fills in the form and taps twice, as an impatient player would. The name is set first, since
    /// the game would otherwise ask for it. What is passed as meanwhile runs when the form is ready
    /// but not yet sent, which is where tests place events on other computers.
    /// </summary>
    static void FoundClan(GameHost game, string name, Action? meanwhile = null)
    {
        Me.Rename("Zoë");
        game.Choose("Tab.Clan").Choose("clan.new");
        game.Find<TextField>("ClanName").Text = name;
        var found = game.Find<Button>("clan.found");
        meanwhile?.Invoke();
        found.Click();
        found.Click();
        AgreeToPrice(game);
    }

    // The game asks for confirmation if the price takes most of the player's coins.
    static void AgreeToPrice(GameHost game)
    {
        // The question needs a moment to open, and it is skipped if the price is a small part of
        // the coins.
        game.Step(1);
        if (game.IsOpen("AlertWindowPopup"))
            game.Choose("Button.Yes");
    }

    GameHost Start(int opensAbove = 0, int coins = -1, string? data = null)
    {
        var game = GameHost.StartOnMap(data ?? folder, prepare: () =>
        {
            UseServer(connection = new());
            ResourceManager.GetGameSettings().ClanOpenMatch3Level = opensAbove;
        });
        game.WaitFor(() => GameServer.Instance.IsOnline);
        // A negative number keeps the coins from the saved data, which restarts rely on. Zero is
        // an amount like others and is set.
        if (coins >= 0)
            GameHost.Game.SetCurrency(coins, SoftCurrencyType.Coins);
        return game;
    }
}
