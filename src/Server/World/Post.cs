using Hopreel.Server.Social;

namespace Hopreel.Server.World;

/// <summary>
/// Brings a player what the fair has written to everybody, and what neighbours have written who are his friends, or in his clan. They read
/// their post with each visit: whoever is asked for a life sends one, and now and then somebody thinks of it himself.
/// </summary>
static class Post
{
    /// <summary>With so much unopened post nobody writes unasked. Of an absence only the last day counts.</summary>
    const int MostWaiting = 10;

    /// <summary>So many friends look at the player's letters on one day, however many he has made: a life brings a carrot, and others have days, too.</summary>
    const int FriendsADay = 5;

    const double SharesThanks = .25, SharesLives = .07, SharesRequests = .04;

    static readonly TimeSpan remembered = TimeSpan.FromDays(1);

    public static void Deliver(Call call)
    {
        ClanTalk.GoOn(call);
        foreach (var letter in FairLetter.All)
            if (letter.NameOn(call.Now) is { } name) Mails.SendFromFair(call, name, letter.Writer, letter.Gifts ?? []);
        var friends = call.Store.All($"SELECT tag, nick, country FROM neighbour JOIN follow ON followed = tag WHERE follow.player = {call.Player}", Neighbour.Read);
        foreach (var day in (DateTime[])[(call.Now - remembered).UtcDateTime.Date, call.Now.UtcDateTime.Date])
            foreach (var friend in friends.OrderBy(friend => Neighbour.Chance($"{friend.Tag} writes {day.Ticks}")).Take(FriendsADay))
                foreach (var visit in friend.VisitsBetween(call.Now - remembered, call.Now).Where(visit => visit.UtcDateTime.Date == day))
                    ReadAndWrite(call with { Player = friend.Tag, Now = visit }, friend, call.Player);
    }

    // Looked at once more, a visit brings nothing new: what was read is taken, and one life a day is all that anybody sends unasked.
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

    // He waits for an answer, and a while after it.
    static bool HasAsked(Call visit, string player) => visit.Store.Value<long>($"""
        SELECT count(*) FROM mail
        WHERE sender = {visit.Player} AND receiver = {player} AND type = {Mails.LifeRequest} AND (taken = 0 OR time > {(visit.Now - 2 * remembered).ToUnixTimeSeconds()})
        """) > 0;
}
