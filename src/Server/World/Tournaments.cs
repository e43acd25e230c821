using Hopreel.Server.Social;

namespace Hopreel.Server.World;

/// <summary>
/// The weekly tournaments of players and of clans. A round opens on its second day, and one can enrol until it ends; whoever took part
/// reads "finished" until the reward is claimed, and only then of the next round.
/// </summary>
static class Tournaments
{
    const long Day = 86400, Week = 7 * Day;
    const int Soon = 1, Open = 2, Finished = 3;

    const int PlayersWithPrize = 10, ClansWithPrize = 5, MembersWithPrize = 3;

    /// <summary>For the first, the second, the third, and those behind them.</summary>
    static readonly string[] boxes = ["Purple", "Red", "Blue", "Green"];

    /// <summary>Whoever joins a clan has no part in what it has won before.</summary>
    public static void JoinClan(Call call) => Claim(call, clans: true, Clans.ClanOf(call), call.Now.ToUnixTimeSeconds() / Week);

    public static object Trigger(Call call)
    {
        int trigger = (int)call.Number("triggertype");
        if (trigger is < 1 or > 6) throw new Refusal("there is no such trigger");
        bool clans = trigger % 2 == 0, enrols = trigger <= 2, claims = trigger >= 5;
        string entrant = clans ? Clans.ClanOf(call) : call.Player;
        long now = call.Now.ToUnixTimeSeconds(), round = now / Week, begin = round * Week;

        if (enrols && entrant != "") call.Store.Run($"INSERT OR IGNORE INTO enrolment VALUES ({entrant}, {round})");
        bool waits = RewardWaits(), granted = claims && waits;
        if (granted)
        {
            Claim(call, clans, entrant, round);
            if (clans) GiveClanPrize(call, entrant, Rank());
            else if (Rank() is < PlayersWithPrize and var place) Give(call, $"StarTourReward_{boxes[Math.Min(place, boxes.Length - 1)]}");
            waits = false;
        }
        bool enrolled = waits || call.Store.Value<long>($"SELECT count(*) FROM enrolment WHERE entrant = {entrant} AND round = {round}") > 0;
        var (state, end) = waits ? (Finished, begin) : now < begin + Day ? (Soon, begin + Day) : (Open, begin + Week);
        return new
        {
            triggertype = trigger,
            tagbool = claims ? granted : enrolled,
            tagint = state,
            taglong = end,
            tagstring = entrant == "" ? "" : $"{round}_{Rank()}",
        };

        bool RewardWaits() => call.Store.Value<long>($"""
            SELECT count(*) FROM enrolment WHERE entrant = {entrant} AND round < {round}
                AND round > coalesce((SELECT round FROM claim WHERE player = {call.Player} AND clans = {clans}), 0)
            """) > 0;

        int Rank() => clans ? Clans.Place(call, entrant) : Players.Place(call);
    }

    // Up to the last round that the entrant took part in. A clock that was wrong for a while neither opens one again nor closes one to come.
    static void Claim(Call call, bool clans, string entrant, long round) => call.Store.Run($"""
        INSERT INTO claim SELECT {call.Player}, {clans}, coalesce(max(round), 0) FROM enrolment WHERE entrant = {entrant} AND round < {round}
        ON CONFLICT DO UPDATE SET round = max(round, excluded.round)
        """);

    static void GiveClanPrize(Call call, string clan, int place)
    {
        if (place >= ClansWithPrize) return;
        Give(call, $"ClanTourReward_{place + 1}");
        int member = Clans.MembersOf(call, clan).FindIndex(member => member.Usertag == call.Player);
        if (member < MembersWithPrize) Give(call, $"ClanTourPersonalReward_{member + 1}");
    }

    static void Give(Call call, string pack) => Grants.Give(call, call.Player, "tournament", pack);
}
