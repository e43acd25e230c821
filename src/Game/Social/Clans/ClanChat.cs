namespace Hopreel.Game.Social.Clans;

/// <summary>The newest messages of a clan.</summary>
public sealed class ClanChat
{
    public List<ClanChatMsgS> arrclanchatmsg = [];
}
