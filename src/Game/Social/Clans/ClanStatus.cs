namespace Hopreel.Game.Social.Clans;

/// <summary>Who may join a clan.</summary>
public enum ClanStatus
{
    Open,
    InviteOnly,
    Closed,
    Full,
}
