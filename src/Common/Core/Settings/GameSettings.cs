namespace Hopreel.Common.Core.Settings;

/// <summary>
/// The rules of the game: content/settings/GameSettings.json. Fields such as <see cref="ClanOpenMatch3Level"/> and <see cref="StarTourAttendLevelLeast"/>
/// say when a feature opens: as soon as the player's level is above that number.
/// </summary>
public sealed class GameSettings
{
    /// <summary>The maximum number of lives for a player who has paid for the season pass.</summary>
    public int MaxHeartPayed = 8;

    public int MaxHearts = 5;

    /// <summary>Seconds until the player gets back a life.</summary>
    public int heartRecoveryTime = 1800;

    public int ClanOpenMatch3Level;

    /// <summary>The price of founding a clan, in coins.</summary>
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

    /// <summary>The reward for the first login to the social network, in coins.</summary>
    public int facebook_login_reward_coins = 500;

    public int facebook_reminder_min_level;
    public int levels_between_facebook_reminder;

    /// <summary>How many times the player is reminded to log in to the social network. 0 for no limit.</summary>
    public int max_display_attempts_facebook_reminder = 3;

    public List<LevelSet> maxMatch3Levels = [];
    public SharingInfo sharingSettings = new();

    /// <summary>After each of these numbers of days of absence, the player gets a reminder.</summary>
    public int[] rewardDays = [3, 5, 7];

    /// <summary>Whether the player gets a reminder of their daily box in the evening.</summary>
    public bool newDailyBonus = true;

    public bool ScreenNeverSleep = true;

    /// <summary>The slot machine that every player may use: the name of its file in content/settings, without extension.</summary>
    public string SlotMachine = "SlotMachineSettings";

    /// <summary>
    /// The levels above which features open, except for the daily bonus. Add a feature's level together with its window, not before: the save records these
    /// levels, and a feature whose level is already recorded does not count as new.
    /// </summary>
    public IEnumerable<int> OpeningLevels =>
        [
            DailyQuestOpenMatch3Level,
            TurnplateOpenLevel,
            VintoPassOpenMatchLevel,
            ClanOpenMatch3Level,
            EndlessTreasureOpenMatchLevel,
            StarTourAttendLevelLeast,
            ClanTourAttendLevelLeast,
        ];

    /// <summary>Whether the developers' tools for changing the player's state are enabled.</summary>
    public static bool GodFingerEnabled => ResourceManager.GetGeneralSettings().EnableGodFinger;

    /// <summary>The number of levels. 0 if there is no last level.</summary>
    public int LevelCount => maxMatch3Levels.Find(set => set is { type: LevelSetKind.Default, key: "" })?.level ?? 0;

    public sealed class SharingInfo
    {
        /// <summary>Whether the game offers to share pictures of special moments.</summary>
        public bool enableNativeShare = true;
    }
}
