namespace Hopreel.Game.Social.Clans.Chat;

/// <summary>The newest messages in a clan's chat, and when the player may ask for lives there.</summary>
public sealed class ClanChat
{
    public List<ClanChatMsgS> arrclanchatmsg = [];

    /// <summary>Seconds until the player may ask for lives again.</summary>
    public int pause;

    /// <summary>How many members are online, the player included. 0 if the server is too old to say.</summary>
    public int online;
}
