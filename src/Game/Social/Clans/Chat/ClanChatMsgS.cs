namespace Hopreel.Game.Social.Clans.Chat;

/// <summary>A message as the game server sends it.</summary>
public sealed class ClanChatMsgS
{
    const string Gift = "99",
        Request = "1",
        Words = "0";

    /// <summary>Unix time in milliseconds. No two messages have the same timestamp, so it also identifies the message.</summary>
    public string timestamp = "";

    /// <summary>Pairs such as "usertag@;MAPLE", joined by "@@".</summary>
    public string msgcontent = "";

    /// <summary>The face that the writer has chosen.</summary>
    public string avatar = "";

    /// <summary>Returns null if this build does not know the kind of message. If a key occurs twice, the first value counts.</summary>
    public ClanChatMsgCommon? Read()
    {
        var pairs = new Dictionary<string, string>();
        foreach (string pair in msgcontent.Split("@@"))
            if (pair.Split("@;") is [var key, var value])
                pairs.TryAdd(key, value);
        string Text(string key) => pairs.GetValueOrDefault(key, "");
        int Number(string key) => int.TryParse(Text(key), out int number) ? number : 0;

        ClanChatMsgCommon? message = (Text("request"), Text("type")) switch
        {
            (Gift, _) => new ClanChatMsgGift(),
            (_, Request) when Number("request") > 0 => new ClanChatMsgRequestLife
            {
                received = Number("received"),
                request = Number("request"),
                hasOwnText = Text("speaks") == "1",
            },
            (_, Words) when Text("topic").StartsWith(ClanChatMsgNews.TopicPrefix, StringComparison.Ordinal) => new ClanChatMsgNews { topic = Text("topic") },
            (_, Words) => new ClanChatMsgWords
            {
                topic = Text("topic"),
                line = Number("line"),
                about = Text("about"),
                number = Number("number"),
            },
            _ => null,
        };
        return message == null
            ? null
            : message with
            {
                timestamp = timestamp,
                usertag = Text("usertag"),
                usernick = Text("usernick"),
                avatar = avatar,
                isAnswered = Text("answered") == "1",
            };
    }
}
