namespace Hopreel.Game.Social.Sharing;

/// <summary>The photographs that players can share. Each is a row of SharingSettings.json.</summary>
public enum SysShareType
{
    FromSettings,
    NewHighCoins,
    Milestone,
    GotFirstPlace,
    LuckyRaid,
    ChainWin,
}
