using Hopreel.Game.Social.Clans;

namespace Hopreel.Game.Social.Players;

/// <summary>What others knew of the player when the game server told it last.</summary>
public sealed class ProfileData : BaseData
{
    public UserProfileS? profile;
    public ClanInfoS? clan;
}
