namespace Hopreel.Server.Social;

/// <summary>
/// Many who come on one day from one address may be a class, or one who makes them up. So beyond a circle of friends they keep to themselves on
/// their first day: nobody elsewhere finds his lists, his letterbox or his clan full of them. A household is where somebody came from, and "" is
/// this computer; a player's crowd is his household as long as this holds for him, and else "".
/// </summary>
static class Households
{
    const int Friends = 10;

    /// <summary>The crowd of somebody who comes now.</summary>
    public static string CrowdOfNewcomer(Call call) => call.Household != "" && call.Store.Value<long>(
        $"SELECT count(*) FROM player WHERE household = {call.Household} AND came > {call.Second - Call.SecondsADay}") >= Friends ? call.Household : "";

    /// <summary>Who came a day ago is a stranger no more.</summary>
    public static void Mingle(Store store, DateTimeOffset now) =>
        store.Run($"UPDATE player SET crowd = '' WHERE crowd <> '' AND came <= {now.ToUnixTimeSeconds() - Call.SecondsADay}");

    /// <summary>Where the player came from. He sees those of his own crowd, and all who are in none.</summary>
    public static string Of(Call call) => call.Store.Value<string>($"SELECT household FROM player WHERE tag = {call.Player}") ?? "";

    /// <summary>Whether the player's crowd keeps him from somebody. Neighbours mind nobody.</summary>
    public static bool IsStrangerTo(Call call, string other) => call.Store.Value<long>($"""
        SELECT EXISTS (SELECT * FROM player AS own JOIN player AS other ON other.tag = {other}
        WHERE own.tag = {call.Player} AND own.crowd NOT IN ('', other.household) AND NOT EXISTS (SELECT * FROM neighbour WHERE tag = other.tag))
        """) != 0;

    /// <summary>
    /// Whether a clan takes the player, as far as it matters where he came from. Nobody fills all clans with players whom he makes up, however long he waits:
    /// so many of one household are in each, unless its founder is one of them.
    /// </summary>
    public static bool HasRoomFor(Call call, string clan, string founder) => !IsStrangerTo(call, founder) && call.Store.Value<long>($"""
        SELECT count(*) FROM player AS own JOIN player AS member ON member.household = own.household
        WHERE own.tag = {call.Player} AND own.household <> '' AND own.clan IS NOT {clan} AND member.clan = {clan}
            AND own.household <> coalesce((SELECT household FROM player WHERE tag = {founder}), '')
        """) < Friends;

    /// <summary>Where somebody has come from today; "" for all others.</summary>
    public static string OfNewcomer(Store store, string player, DateTimeOffset now) =>
        store.Value<string>($"SELECT household FROM player WHERE tag = {player} AND came > {now.ToUnixTimeSeconds() - Call.SecondsADay}") ?? "";

    /// <summary>Whether somebody is the player, or as good as he: both have come today from the same address.</summary>
    public static bool AreOne(Call call, string other) => other == call.Player
        || (OfNewcomer(call.Store, call.Player, call.Now) is not "" and var household && OfNewcomer(call.Store, other, call.Now) == household);
}
