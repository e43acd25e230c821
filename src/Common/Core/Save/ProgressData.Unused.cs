namespace Hopreel.Common.Core.Save;

/// <summary>
/// Fields that the game does not read today, although it still sets some of them. Every save has them, even that of a new player, because other builds
/// of the game and other programs that read saves may rely on them.
/// </summary>
partial class ProgressData
{
    public int SafeBoxCoinCount;
    public int LastFortuneWheelRunTime = 1533772800;
    public int LastQuitGameTime;
    public int AdRewardToday;
    public int AdIntertitialToday;
    public int AdILInterval;
    public int DegreeOfDifficulties;
    public List<LevelSet> additionalMatch3Levels = [];
    public int LastShowWinningPopTime;
    public int LastShowGuyFawkesNightPopTime;
    public int RankAwardIndex;
    public int WinningStreak;
    public int LosingStreak;
    public int ChainWin;
    public int ChainLost;
    public int LastReviveLevel;
    public int LastFailLevel;
    public int LastChainWinStoppedLevel;
    public int LevelPassedToday;
    public int LevelStartToday;
    public int TodayLevelStartTime = DateTimeUtils.GetCurrentTime();
    public bool UsedMessegesEver;
    public int InviteFriendsAttemtsCount;
    public int LastLevelWithInviteFriends;
    public int LastLevelCompleted;
    public bool GiveFBGift;
    public bool EverShowInputDialog;
    public int BuildNumber = ResourceManager.GetGeneralSettings().GetBuildNumber();
    public List<string> ScheduledFUEs = [];
    public int[] BoostsUsedCounter = new int[BoosterSlotCount];
}
