namespace Hopreel.Game.Social.Clans.Chat;

/// <summary>The newest messages of a clan, and how the player stands there.</summary>
public sealed class ClanChat
{
    public List<ClanChatMsgS> arrclanchatmsg = [];

    /// <summary>Seconds until he may ask for lives again.</summary>
    public int pause;
}
