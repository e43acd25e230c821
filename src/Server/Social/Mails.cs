using System.Globalization;
using Hopreel.Server.Simulation;

namespace Hopreel.Server.Social;

/// <summary>
/// The players' mail: lives, requests for lives, gifts from the fair (the game's map) and offers of friendship. Each letter waits until the player opens it.
/// </summary>
static class Mails
{
    /// <summary>Type of a letter that asks for a life.</summary>
    public const int LifeRequest = 0;

    /// <summary>Type of a letter that brings a life.</summary>
    public const int Life = 1;

    /// <summary>Type of a letter that brings a life from a clan member whom the player has asked for lives.</summary>
    public const int ClanLife = 3;

    /// <summary>Type of a letter from the fair.</summary>
    public const int Reward = 4;

    /// <summary>Type of a letter that offers friendship.</summary>
    public const int Friendship = 7;

    public const string FromFair = "admin";

    /// <summary>The attachment that the server lists for all letters from players. <see cref="OpenLetter"/> decides what the player really gets.</summary>
    const string OneLife = "life@;1";

    const string FromFriend = "friendlist",
        FromClan = "tavclan";

    const int MaxLetters = 100,
        DaysKept = 30;

    /// <summary>
    /// The unopened letters, the newest first, with the names and pictures of their writers. If there are more than can be shown, those from the fair and
    /// from friends are preferred.
    /// </summary>
    public static object List(Call call)
    {
        MailDelivery.Deliver(call);
        return call.Store.All(
            $"""
            SELECT id, sender, receiver, source, type, attachments, time, coalesce(nick, ''), coalesce(picture, ''), coalesce(avatar, ''), writer
            FROM mail LEFT JOIN player ON tag = sender
            WHERE id IN (
                SELECT id FROM mail WHERE receiver = {call.Player} AND mail.taken = 0
                ORDER BY source = {FromFair} DESC, sender IN (SELECT followed FROM follow WHERE player = {call.Player}) DESC, time DESC, id DESC
                LIMIT {MaxLetters})
            ORDER BY mail.time DESC, id DESC
            """,
            row =>
            {
                var (senderOrName, source, writer) = (row.GetString(1), row.GetString(3), row.GetString(10));
                bool isFromFair = source == FromFair;
                return new
                {
                    id = row.GetInt64(0),
                    from = isFromFair ? writer : senderOrName,
                    to = row.GetString(2),
                    subject = isFromFair ? FairLetter.IdOf(senderOrName) : "",
                    socialref = source,
                    msgtype = row.GetInt64(4),
                    attachments = Attachments(row.GetString(5)).Select(static gift => new { type = gift.Id, amount = $"{gift.Amount}" }),
                    timecreate = row.GetInt64(6).ToString(CultureInfo.InvariantCulture),
                    nick = row.GetString(7),
                    fbavatarurl = Players.PictureAddress(call, row.GetString(8)),
                    avatar = row.GetString(9),
                };
            }
        );
    }

    public static long CountUnopened(Call call, int? type = null) =>
        call.Store.Value<long>($"SELECT count(*) FROM mail WHERE receiver = {call.Player} AND taken = 0 AND type = coalesce({type}, type)");

    /// <summary>
    /// Opens letters. If the player accepts them, gives the player what came with them, sends a life to those who ask for one, and accepts offers of
    /// friendship. Returns the ids of the letters that were still unopened.
    /// </summary>
    public static object Accept(Call call) => call.Numbers("mailindex").FindAll(id => OpenLetter(call, id, isAccepted: call.Flag("incominglife")));

    /// <param name="isAccepted">Whether the player accepts the letter. If not, it is only marked as opened.</param>
    /// <returns>Whether the letter was still unopened.</returns>
    public static bool OpenLetter(Call call, long id, bool isAccepted)
    {
        var letters = call.Store.All(
            $"UPDATE mail SET taken = 1 WHERE id = {id} AND receiver = {call.Player} AND taken = 0 RETURNING sender, source, type, attachments",
            static row => (Sender: row.GetString(0), Source: row.GetString(1), Type: row.GetInt32(2), Attachments: row.GetString(3))
        );
        if (letters is not [var letter])
            return false;
        // Sends the life even if that player has already been sent one today, because they have asked for it.
        if (isAccepted && letter.Type == LifeRequest)
            Send(call, letter.Sender, FromFriend, Life);
        else if (isAccepted && letter.Type == Friendship)
            Players.Befriend(call, letter.Sender);
        else if (isAccepted && letter.Source == FromFair)
            Grants.Give(call, call.Player, "mail", Attachments(letter.Attachments));
        else if (isAccepted)
            Grants.Give(call, call.Player, "mail", "FacebookGifts");
        return true;
    }

    /// <summary>All letters that the player has sent today: lives, requests for lives and offers of friendship.</summary>
    public static object SentToday(Call call) =>
        call.Store.All($"SELECT receiver, time, type FROM mail WHERE sender = {call.Player} AND time / {Call.SecondsPerDay} = {call.UnixDay}", static row => new
        {
            to = row.GetString(0),
            unixtime = row.GetInt64(1).ToString(CultureInfo.InvariantCulture),
            msgtype = row.GetInt64(2),
        });

    /// <summary>
    /// Sends a life to other players, or asks them for one, each of them at most once a day. Only players who have the caller among their friends can be
    /// asked.
    /// </summary>
    public static object? SendOrRequest(Call call)
    {
        bool isRequest = call.Number("msgtype") == LifeRequest;
        SendOncePerDay(call, isRequest ? LifeRequest : Life, isRequest ? call.Texts("to").Where(other => Players.IsFan(call, other)) : call.Texts("to"));
        return null;
    }

    /// <summary>Sends the player a letter from the fair, unless they have already had one with this name.</summary>
    public static void SendFromFair(Call call, string name, string writer, IEnumerable<Gift> gifts)
    {
        string attachments = string.Join("@@", gifts.Select(static gift => $"{gift.Id}@;{gift.Amount}"));
        // The operator may have corrected a mistake in letters.json since the letter was sent.
        call.Store.Run(
            $"""
            UPDATE mail SET writer = {writer}, attachments = {attachments}
            WHERE receiver = {call.Player} AND sender = {name} AND source = {FromFair} AND taken = 0 AND (writer, attachments) <> ({writer}, {attachments})
            """
        );
        call.Store.Run(
            $"""
            INSERT INTO mail (sender, writer, receiver, source, type, attachments, time)
            SELECT {name}, {writer}, {call.Player}, {FromFair}, {Reward}, {attachments}, {call.UnixSeconds}
            WHERE NOT EXISTS (SELECT * FROM mail WHERE receiver = {call.Player} AND sender = {name} AND type = {Reward} AND source = {FromFair})
            """
        );
    }

    /// <summary>Tells other players that the caller has added them as friends, and offers them to add the caller, too.</summary>
    public static void OfferFriendship(Call call, List<string> others) => SendOncePerDay(call, Friendship, others);

    /// <summary>
    /// Deletes unopened offers of friendship between two players, because they need no answer any more. A new one can then be sent on the same day.
    /// </summary>
    public static void WithdrawFriendship(Call call, string other) =>
        call.Store.Run(
            $"""
            DELETE FROM mail
            WHERE taken = 0 AND type = {Friendship} AND ((receiver = {call.Player} AND sender = {other}) OR (receiver = {other} AND sender = {call.Player}))
            """
        );

    public static void SendClanLife(Call call, string receiver)
    {
        Send(call, receiver, FromClan, ClanLife);
        call.Store.Run($"UPDATE player SET helps = helps + 1 WHERE tag = {call.Player}");
        call.Store.Run($"UPDATE player SET lives = lives + 1 WHERE tag = {receiver}");
    }

    /// <summary>
    /// Deletes old letters that were opened, old offers of friendship, and lives for neighbours (simulated players), who never open them.
    /// Otherwise, the server would need longer and longer to find the new letters. Letters from the fair are kept, because the player must not get them again.
    /// </summary>
    public static void DeleteOld(Store store, DateTimeOffset now) =>
        store.Run(
            $"""
            DELETE FROM mail
            WHERE (taken = 1 OR type = {Friendship} OR type = {ClanLife} AND receiver IN (SELECT tag FROM neighbour))
                AND source <> {FromFair} AND time < {now.AddDays(-DaysKept).ToUnixTimeSeconds()}
            """
        );

    public static void SendOncePerDay(Call call, int type, IEnumerable<string> receivers)
    {
        foreach (string receiver in receivers.Except([call.Player]))
            if (!HasSentToday(call, receiver, type) && !AddressGroups.IsIsolatedFrom(call, receiver) && !(type == LifeRequest && RenewRequest(call, receiver)))
                Send(call, receiver, FromFriend, type);
    }

    // Asks for this receiver only. Neighbours (simulated players) write to so many players that a list of all their letters would take too long.
    static bool HasSentToday(Call call, string receiver, int type) =>
        call.Store.Value<long>(
            $"""
            SELECT EXISTS (SELECT * FROM mail
            WHERE sender = {call.Player} AND type = {type} AND receiver = {receiver} AND time / {Call.SecondsPerDay} = {call.UnixDay})
            """
        ) != 0;

    // Renews a request for a life that the receiver has not opened yet. With one letter per day, they would send many lives at once when they come back.
    static bool RenewRequest(Call call, string receiver) =>
        call.Store.Run(
            $"UPDATE mail SET time = {call.UnixSeconds} WHERE sender = {call.Player} AND receiver = {receiver} AND type = {LifeRequest} AND taken = 0"
        ) > 0;

    // Sends nothing if the receiver does not exist.
    static void Send(Call call, string receiver, string source, int type) =>
        call.Store.Run(
            $"""
            INSERT INTO mail (sender, receiver, source, type, attachments, time)
            SELECT {call.Player}, tag, {source}, {type}, {OneLife}, {call.UnixSeconds} FROM player WHERE tag = {receiver}
            """
        );

    static IEnumerable<Gift> Attachments(string text)
    {
        foreach (string pair in text.Split("@@"))
        {
            if (pair.Split("@;") is [var id, var number] && int.TryParse(number, CultureInfo.InvariantCulture, out int amount))
                yield return new(id, amount);
        }
    }
}
