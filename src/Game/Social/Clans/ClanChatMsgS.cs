namespace Hopreel.Game.Social.Clans;

/// <summary>Pairs such as "usertag@;MAPLE", joined by "@@".</summary>
public sealed class ClanChatMsgS
{
    /// <summary>No two messages have the same.</summary>
    public string timestamp = "";

    public string msgcontent = "";
}
