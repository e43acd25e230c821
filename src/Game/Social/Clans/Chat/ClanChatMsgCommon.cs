using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Clans.Chat;

/// <summary>A message in the clan chat: something that a member has said or done.</summary>
public abstract record ClanChatMsgCommon
{
    public string timestamp = "",
        usertag = "",
        usernick = "",
        avatar = "";

    /// <summary>Whether the player has already helped, or has taken their gift.</summary>
    public bool isAnswered;

    public FriendInfoS Writer =>
        new()
        {
            usertag = usertag,
            nick = usernick,
            avatar = avatar,
        };

    public bool IsOwn => usertag == AppUtils.GetUserTag();

    /// <summary>Returns a line of a topic. A topic has as many lines as there are texts for it. Higher numbers start again with the first.</summary>
    protected static string GetLine(string topic, long line, params ReadOnlySpan<object?> values)
    {
        int lines = 0;
        while (Language.Has($"{topic}.{lines + 1}"))
            lines++;
        return lines == 0 ? "" : Language.Get($"{topic}.{line % lines + 1}", values);
    }
}

/// <summary>A spoken message. The server names only its topic and line, so that all players read it in their own language.</summary>
public sealed record ClanChatMsgWords : ClanChatMsgCommon
{
    /// <summary>Prefix that the server puts before the tag of a player who has no name.</summary>
    const string NamelessPrefix = "Guest#";

    public string topic = "",
        about = "";
    public int line,
        number;

    public string Text => GetLine(topic, line, AboutName, Language.FormatNumber(number));

    string AboutName => new FriendInfoS { nick = IsNameless ? "" : about, usertag = IsNameless ? about[NamelessPrefix.Length..] : "" }.PublicName;

    bool IsNameless => about.StartsWith(NamelessPrefix, StringComparison.Ordinal);
}

/// <summary>A report about something that has happened to a member. Nobody has said it.</summary>
public sealed record ClanChatMsgNews : ClanChatMsgCommon
{
    /// <summary>Prefix of the keys of these texts.</summary>
    public const string TopicPrefix = "Clan.";

    public string topic = "";

    public string Text =>
        IsOwn && Language.Has($"{topic}.You") ? Language.Get($"{topic}.You")
        : Language.Has(topic) ? Language.Get(topic, Writer.PublicName)
        : "";
}

/// <summary>A member asks for lives.</summary>
public sealed record ClanChatMsgRequestLife : ClanChatMsgCommon
{
    public int received,
        request;

    /// <summary>Whether the request has words of its own. Only simulated players have them: the game never invents words for real players.</summary>
    public bool hasOwnText;

    public string Text => hasOwnText ? GetLine("Talk.Ask", long.TryParse(timestamp, out long time) ? time : 0) : Language.Get("clan.chat.asks");
}

/// <summary>A gift for each of the other members.</summary>
public sealed record ClanChatMsgGift : ClanChatMsgCommon;
