using Hopreel.Server.Social;

namespace Hopreel.Server.World;

/// <summary>
/// Brings a player's mail up to date: letters from the fair, and those from neighbours (simulated players) who are the player's friends. Neighbours read
/// their mail on each visit. They send a life if they are asked for one, and now and then send or ask for one by themselves.
/// </summary>
static class Post
{
    /// <summary>A player with this many unopened letters gets no more from neighbours, except answers.</summary>
    const int MostWaiting = 10;

    /// <summary>
    /// How many neighbours among the player's friends read and write letters on one day, however many there are. Each day it is others. Limits the carrots
    /// that a player gets this way, as each life brings one.
    /// </summary>
    const int FriendsADay = 5;

    const double SharesThanks = .25, SharesLives = .07, SharesRequests = .04;

    /// <summary>After an absence of the player, only the neighbours' visits within this time count.</summary>
    static readonly TimeSpan remembered = TimeSpan.FromDays(1);

    public static void Deliver(Call call)
    {
        ClanTalk.GoOn(call);
        foreach (var letter in FairLetter.All(call.Log))
            if (letter.NameOn(call.Now) is { } name) Mails.SendFromFair(call, name, letter.Writer, letter.Gifts ?? []);
        var friends = call.Store.All($"SELECT tag, nick, country FROM neighbour JOIN follow ON followed = tag WHERE follow.player = {call.Player}", Neighbour.Read);
        foreach (var day in (DateTime[])[(call.Now - remembered).UtcDateTime.Date, call.Now.UtcDateTime.Date])
            foreach (var friend in friends.OrderBy(friend => Neighbour.Chance($"{friend.Tag} writes {day.Ticks}")).Take(FriendsADay))
                foreach (var visit in friend.VisitsBetween(call.Now - remembered, call.Now).Where(visit => visit.UtcDateTime.Date == day))
                    ReadAndWrite(call with { Player = friend.Tag, Now = visit }, friend, call.Player);
    }

    // Can run several times for the same visit: letters that were read are marked as taken, and nobody sends more than one life a day unasked.
    static void ReadAndWrite(Call visit, Neighbour friend, string player)
    {
        bool isThankful = false;
        foreach (var (id, type) in visit.Store.All(
            $"SELECT id, type FROM mail WHERE receiver = {friend.Tag} AND taken = 0 AND sender = {player} AND time <= {visit.Second}",
            static row => (row.GetInt64(0), row.GetInt64(1))))
        {
            Mails.Take(visit, id, wants: type == Mails.LifeRequest);
            isThankful |= type == Mails.Life && friend.Feels("thankful", visit.Now, SharesThanks);
        }
        if (Mails.Waiting(visit with { Player = player }) >= MostWaiting) return;
        if (isThankful || friend.Feels("generous", visit.Now, SharesLives)) Mails.SendOnceADay(visit, Mails.Life, [player]);
        if (friend.Feels("needy", visit.Now, SharesRequests) && !HasAsked(visit, player)) Mails.SendOnceADay(visit, Mails.LifeRequest, [player]);
    }

    // A neighbour does not ask again while the last request is unopened, nor within two days after it.
    static bool HasAsked(Call visit, string player) => visit.Store.Value<long>($"""
        SELECT count(*) FROM mail
        WHERE sender = {visit.Player} AND receiver = {player} AND type = {Mails.LifeRequest} AND (taken = 0 OR time > {(visit.Now - 2 * remembered).ToUnixTimeSeconds()})
        """) > 0;
}
