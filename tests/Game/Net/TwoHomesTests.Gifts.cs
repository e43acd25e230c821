using Hopreel.Game.Net;
using Hopreel.Game.Social.Mail;

namespace Hopreel.Tests.Game.Net;

// What others give the player at both servers. A gift is a number of trophies. Each has a digit of its own to base 4, which shows how often the gift has come.
partial class TwoHomesTests
{
    const string Letter = "Troy";

    int giftCount;

    // A server's operator adds a gift for the player to the database, or sends it with a letter.
    void Give(GameServerOfTest server)
    {
        int trophies = 1 << 2 * giftCount;
        bool isLetter = random.Next(2) == 0;
        string gift = isLetter
            ? $"""
                INSERT INTO mail (sender, receiver, source, type, attachments, time)
                SELECT '{Letter}', player, 'admin', 4, 'Troys@;{trophies}', {clock.Now.ToUnixTimeSeconds()}
                """
            : $$"""
                INSERT INTO grant (player, number, source, gifts)
                SELECT player, {{clock.Now.ToUnixTimeMilliseconds() + giftCount}}, 'support', '[{"id":"Troys","amount":{{trophies}}}]'
                """;
        RunSql($"{gift} FROM identity WHERE player IS NOT NULL", server.Database);
        story.Tell($"{server.Name} gives gift {giftCount++}{(isLetter ? " in a letter" : "")}");
    }

    void OpenLetters(Computer computer)
    {
        string unopened = $"FROM mail WHERE sender = '{Letter}' AND taken = 0";
        if (RunSql($"SELECT group_concat(id, ' ') {unopened}", computer.Server!.Database) is not string letters)
            return;
        object? trophies = RunSql($"SELECT sum(DISTINCT substr(attachments, length('Troys@;') + 1)) {unopened}", computer.Server.Database);
        int[] gifts = Gifts(Convert.ToInt32(trophies));
        computer.OpenedGifts.UnionWith(gifts);
        story.Tell($"{computer.Name} opens the letters with gifts {Text(gifts)}");
        GameServer.Instance.PostAcceptMailAttachments(Parse(letters));
    }

    // Lists the gifts that a server has for the player and that no save has yet. Leaves out those in unopened letters.
    int[] ListWaitingGifts(GameServerOfTest server)
    {
        object? trophies = RunSql(
            """
            SELECT coalesce(sum(DISTINCT json_extract(grant.gifts, '$[0].amount')), 0) FROM grant JOIN player ON tag = grant.player
            WHERE tag IN (SELECT player FROM identity) AND number > taken
            """,
            server.Database
        );
        return Gifts((int)(long)trophies!);
    }

    // Returns the gifts in the open save.
    int[] Gifts() => Gifts(StorageController.Progress.GetCurrencyWithPending(SoftCurrencyType.Troys));

    int[] Gifts(int trophies)
    {
        var times = Enumerable.Range(0, giftCount).ToLookup(gift => trophies >> 2 * gift & 3);
        // If a server was restored after the player had opened a letter, a computer without its gift can open it again. The first one then gets that gift, too.
        int[] twice = [.. times[2]],
            wrong = [.. twice.Where(gift => !computers.All(computer => computer.OpenedGifts.Contains(gift))), .. times[3]];
        Check(wrong.Length == 0, $"gifts {Text(wrong)} have come more than once");
        return [.. times[1], .. twice];
    }
}
