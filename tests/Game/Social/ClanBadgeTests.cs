/*
 * Checks that ClanBadge.Read copes with incomplete or out-of-range badge texts, and that the badge
 * window passes on a choice just when it is confirmed. The window tests receive the badge through
 * the callback given to Ask.
 */
using Hopreel.Game.Social.Clans;

namespace Hopreel.Tests.Game.Social;

public class ClanBadgeTests
{
    /// <summary>
    /// In "7_9_99" the ground 9 becomes 8 and the emblem 99 becomes 24. Missing or unreadable parts
    /// become 1, but an empty text gives camp 0.
    /// </summary>
    [Theory]
    [InlineData("", 0, 1, 1)]
    [InlineData("2_3_5", 2, 3, 5)]
    [InlineData("7_9_99", 1, 8, 24)]
    [InlineData("4", 1, 1, 1)]
    [InlineData("x__3", 1, 1, 3)]
    public void A_clan_badge_from_the_server_always_gives_a_picture(string badge, int camp, int ground, int emblem) =>
        Assert.Equal((camp, ground, emblem), ClanBadge.Read(badge));

    [Theory, InlineData(true), InlineData(false)]
    public void A_clan_keeps_its_badge_if_the_player_closes_the_choice_without_confirming_it(bool byEscape)
    {
        using var game = GameHost.StartOnMap();
        string? chosen = null;
        PopClanBadgeSelect.Ask("0_1_1", badge => chosen = badge);
        game.Step(1).Tap("Emblem 7");
        if (byEscape)
            game.Press(Key.Escape);
        else
            game.Tap("Close");
        game.Step(1);
        Assert.Equal((false, null), (game.IsOpen("PopClanBadgeSelect"), chosen));
    }

    [Fact]
    public void An_emblem_chosen_while_random_badges_are_shown_is_kept()
    {
        using var game = GameHost.StartOnMap();
        string chosen = "";
        PopClanBadgeSelect.Ask("0_1_1", badge => chosen = badge);
        // The tap comes half a second into the roll; three more seconds would let a continuing
        // roll replace the emblem.
        game.Step(1).Tap("Roll").Step(.5f).Tap("Emblem 7").Step(3).Tap("Button.OK");
        Assert.EndsWith("_7", chosen);
    }
}
