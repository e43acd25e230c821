namespace Hopreel.Common.Core.Settings;

/// <summary>The rules of the game: content/settings/GameSettings.json. A feature opens when the player's level is above its number.</summary>
public sealed class GameSettings
{
    /// <summary>The most lives while the season pass is paid for.</summary>
    public int MaxHeartPayed = 8;

    public int MaxHearts = 5;

    /// <summary>Seconds until a life comes back.</summary>
    public int heartRecoveryTime = 1800;

    public int ClanOpenMatch3Level;

    /// <summary>Coins for making a clan.</summary>
    public int ClanCreatePrice = 50_000;

    public int StarTourAttendLevelLeast;
    public int ClanTourAttendLevelLeast;

    /// <summary>How many members a clan needs for the clan tournament.</summary>
    public int ClanTourAttendMemberLeast = 1;

    public int DailyQuestOpenMatch3Level;
    public int VintoPassOpenMatchLevel;
    public int EndlessTreasureOpenMatchLevel;
    public int DailyBonusOpenMatch3Level;
    public int TurnplateOpenLevel;

    /// <summary>Coins for the first login with the social network.</summary>
    public int facebook_login_reward_coins = 500;

    public int facebook_reminder_min_level;
    public int levels_between_facebook_reminder;

    /// <summary>How often the login reminder shows in all; 0 is without end.</summary>
    public int max_display_attempts_facebook_reminder = 3;

    public List<LevelSet> maxMatch3Levels = [];
    public SharingInfo sharingSettings = new();

    /// <summary>A reminder after that many days without the player.</summary>
    public int[] rewardDays = [3, 5, 7];

    public bool ScreenNeverSleep = true;

    /// <summary>The machine that is played: its file in content/settings.</summary>
    public string SlotMachine = "SlotMachineSettings";

    /// <summary>The levels above which something opens. A feature's level joins them with its window.</summary>
    public IEnumerable<int> Openings => [DailyQuestOpenMatch3Level, TurnplateOpenLevel, VintoPassOpenMatchLevel, ClanOpenMatch3Level, EndlessTreasureOpenMatchLevel,
        StarTourAttendLevelLeast, ClanTourAttendLevelLeast];

    /// <summary>Whoever tests the game may change what the player has.</summary>
    public static bool GodFingerEnabled => ResourceManager.GetGeneralSettings().EnableGodFinger;

    /// <summary>How many levels there are; 0 where they never end.</summary>
    public int LevelCount => maxMatch3Levels.Find(set => set is { type: LevelSetKind.Default, key: "" })?.level ?? 0;

    public sealed class SharingInfo
    {
        /// <summary>Great moments are offered to be shown around.</summary>
        public bool enableNativeShare = true;
    }
}
