using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Clans.Chat;

/// <summary>Something that a clan member has said or done.</summary>
public abstract record ClanChatMsgCommon
{
    public string timestamp = "", usertag = "", usernick = "", avatar = "";

    /// <summary>The player has helped already, or taken his part.</summary>
    public bool isAnswered;

    public FriendInfoS Writer => new() { usertag = usertag, nick = usernick, avatar = avatar };

    public bool IsOwn => usertag == AppUtils.GetUserTag();

    /// <summary>A line of a topic. Topics have as many as the texts do, and tell them in turn.</summary>
    protected static string Say(string topic, long line, params ReadOnlySpan<object?> values)
    {
        int lines = 0;
        while (Language.Has($"{topic}.{lines + 1}")) lines++;
        return lines == 0 ? "" : Language.Get($"{topic}.{line % lines + 1}", values);
    }
}

/// <summary>Words, of which the server names a topic and a line: so everybody reads them in his own language.</summary>
public sealed record ClanChatMsgWords : ClanChatMsgCommon
{
    /// <summary>What the server puts before the tag of who has no name.</summary>
    const string Nameless = "Guest#";

    public string topic = "", about = "";
    public int line, number;

    public string Text => Say(topic, line, Spoken, Language.Number(number));

    string Spoken => new FriendInfoS { nick = IsNameless ? "" : about, usertag = IsNameless ? about[Nameless.Length..] : "" }.CalledByOthers;

    bool IsNameless => about.StartsWith(Nameless, StringComparison.Ordinal);
}

/// <summary>Something has happened to somebody, and nobody has said it.</summary>
public sealed record ClanChatMsgNews : ClanChatMsgCommon
{
    /// <summary>So the keys of its texts begin.</summary>
    public const string Topics = "Clan.";

    public string topic = "";

    public string Text =>
        IsOwn && Language.Has($"{topic}.You") ? Language.Get($"{topic}.You")
        : Language.Has(topic) ? Language.Get(topic, Writer.CalledByOthers)
        : "";
}

/// <summary>Somebody asks for lives.</summary>
public sealed record ClanChatMsgRequestLife : ClanChatMsgCommon
{
    public int received, request;

    /// <summary>He has words of his own. Into players' mouths nobody puts any.</summary>
    public bool speaks;

    public string Text => speaks ? Say("Talk.Ask", long.TryParse(timestamp, out long time) ? time : 0) : Language.Get("clan.chat.asks");
}

/// <summary>Something for each of the others.</summary>
public sealed record ClanChatMsgGift : ClanChatMsgCommon;
