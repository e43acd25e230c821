using Hopreel.Server.Social;

namespace Hopreel.Server.Simulation;

/// <summary>
/// Brings a player's mail up to date. Adds letters from the fair (the game's map), and letters from neighbours (simulated players) who are the player's
/// friends. Neighbours read their mail when they play. They send a life if the player has asked for one, and now and then send a life or ask for one by
/// themselves.
/// </summary>
static class MailDelivery
{
    /// <summary>A player with this many unopened letters gets no more letters from neighbours, except answers to the player's own requests.</summary>
    const int MaxUnopened = 10;

    /// <summary>
    /// How many neighbours read and write letters to a player per day, however many of them are the player's friends. They are different ones each day. This
    /// limits the carrots that the player gets from them, because each life brings a carrot.
    /// </summary>
    const int MaxFriendsPerDay = 5;

    const double ThanksShare = .25,
        LifeShare = .07,
        RequestShare = .04;

    /// <summary>How far back the neighbours' visits count if the player has been away for longer.</summary>
    static readonly TimeSpan maxAge = TimeSpan.FromDays(1);

    public static void Deliver(Call call)
    {
        NeighbourChat.BringUpToDate(call);
        foreach (var letter in FairLetter.All(call.Log))
            if (letter.NameOn(call.Now) is { } name)
                Mails.SendFromFair(call, name, letter.Writer, letter.Gifts ?? []);
        var friends = call.Store.All(
            $"SELECT tag, nick, country FROM follow CROSS JOIN neighbour ON tag = followed WHERE follow.player = {call.Player}",
            Neighbour.Read
        );
        foreach (var day in (DateTime[])[(call.Now - maxAge).UtcDateTime.Date, call.Now.UtcDateTime.Date])
        foreach (var friend in friends.OrderBy(friend => Neighbour.SeededRandom($"{friend.Tag} writes {day.Ticks}")).Take(MaxFriendsPerDay))
        foreach (var visit in friend.VisitsBetween(call.Now - maxAge, call.Now).Where(visit => visit.UtcDateTime.Date == day))
            SimulateVisit(call with { Player = friend.Tag, Now = visit }, friend, call.Player);
    }

    // Lets a neighbour read and write letters on one visit. This can run several times for the same visit: letters that were read are marked as taken, and
    // nobody sends more than one life a day unasked.
    static void SimulateVisit(Call visit, Neighbour friend, string player)
    {
        bool isThankful = false;
        foreach (
            var (id, type) in visit.Store.All(
                $"SELECT id, type FROM mail WHERE receiver = {friend.Tag} AND taken = 0 AND sender = {player} AND time <= {visit.UnixSeconds}",
                static row => (row.GetInt64(0), row.GetInt64(1))
            )
        )
        {
            Mails.OpenLetter(visit, id, isAccepted: type == Mails.LifeRequest);
            isThankful |= type == Mails.Life && friend.IsInMood("thankful", visit.Now, ThanksShare);
        }
        bool isGenerous = isThankful || friend.IsInMood("generous", visit.Now, LifeShare),
            isNeedy = friend.IsInMood("needy", visit.Now, RequestShare);
        if (!(isGenerous || isNeedy) || Mails.CountUnopened(visit with { Player = player }) >= MaxUnopened)
            return;
        if (isGenerous)
            Mails.SendOncePerDay(visit, Mails.Life, [player]);
        if (isNeedy && !HasAsked(visit, player))
            Mails.SendOncePerDay(visit, Mails.LifeRequest, [player]);
    }

    // Whether the neighbour has asked the player for a life in the last two days, or has sent a request that is still unopened. If so, the neighbour does not
    // ask again.
    static bool HasAsked(Call visit, string player)
    {
        long twoDaysAgo = visit.UnixSeconds - 2 * Call.SecondsPerDay;
        return visit.Store.Value<long>(
                $"""
                SELECT count(*) FROM mail
                WHERE sender = {visit.Player} AND receiver = {player} AND type = {Mails.LifeRequest} AND (taken = 0 OR time > {twoDaysAgo})
                """
            ) > 0;
    }
}
