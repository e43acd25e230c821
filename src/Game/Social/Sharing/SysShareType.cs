namespace Hopreel.Game.Social.Sharing;

/// <summary>What the player may show around; each is a row of SharingSettings.json.</summary>
public enum SysShareType { FromSettings, NewHighCoins, Milestone, GotFirstPlace, LuckyRaid, ChainWin }
