using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Clans.Chat;

/// <summary>A message in the clan chat: something that a member has said or done.</summary>
public abstract record ClanChatMsgCommon
{
    public string timestamp = "",
        usertag = "",
        usernick = "",
        avatar = "";

    /// <summary>Whether the player has already answered this message, by giving a life or taking their gift.</summary>
    public bool isAnswered;

    public FriendInfoS Writer =>
        new()
        {
            usertag = usertag,
            nick = usernick,
            avatar = avatar,
        };

    public bool IsOwn => usertag == AppUtils.GetUserTag();

    /// <summary>
    /// Returns one of the texts for a topic. Their keys are "topic.1", "topic.2" and so on. After the last text, higher line numbers start again with the
    /// first.
    /// </summary>
    protected static string GetLine(string topic, long line, params ReadOnlySpan<object?> values)
    {
        int lines = 0;
        while (Language.Has($"{topic}.{lines + 1}"))
            lines++;
        return lines == 0 ? "" : Language.Get($"{topic}.{line % lines + 1}", values);
    }
}

/// <summary>
/// Something that a member says. The server sends a topic and a line number instead of the text, so that all players read it in their own language.
/// </summary>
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

/// <summary>A report about what has happened to a member. It appears without a speech bubble, because no member has said it.</summary>
public sealed record ClanChatMsgNews : ClanChatMsgCommon
{
    /// <summary>Topics that start with this prefix are reports. All others are said by a member.</summary>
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

    /// <summary>Whether the member asks in words of their own. Only simulated players do, because the game never invents words for real players.</summary>
    public bool hasOwnText;

    public string Text => hasOwnText ? GetLine("Talk.Ask", long.TryParse(timestamp, out long time) ? time : 0) : Language.Get("clan.chat.asks");
}

/// <summary>A member has left a gift for each of the other members.</summary>
public sealed record ClanChatMsgGift : ClanChatMsgCommon
{
    /// <summary>Whether the player can open the gift.</summary>
    public bool IsUnopened => !IsOwn && !isAnswered;
}
