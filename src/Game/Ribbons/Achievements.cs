using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Slot.View;
using Hopreel.Phone;

namespace Hopreel.Game.Ribbons;

/// <summary>
/// Checks which achievements the player has reached, and reports them to the phone's game service.
/// Shows the latest one to the player as a ribbon, as soon as nothing else needs their attention.
/// </summary>
public sealed class Achievements : SceneSingleton<Achievements>
{
    /// <summary>ID of the ranking by level in the phone's game service.</summary>
    const string LevelBoard = "LevelRank";

    /// <summary>Seconds between two checks.</summary>
    const float CheckInterval = .5f;

    /// <summary>
    /// Seconds for which the map must have been quiet before a ribbon appears there. Windows that open by themselves, such as a new fair's chest, come sooner.
    /// They would hide the ribbon before the player can read it.
    /// </summary>
    const float QuietSeconds = 2.5f;

    double nextCheckAt,
        quietOnMapAt;
    Achievement? unseen;

    /// <summary>The last achievement that was shown again because the player had no time to read it. Each is shown again only once.</summary>
    Achievement? shownAgain;

    static ISocialServicePlatform Services => Device.GameServices;

    static ProgressData Progress => StorageController.Progress;

    protected override void Init()
    {
        var game = GameController.Instance;
        game.OnLoseLife += static () => Progress.LevelsInRowWithOutFail = 0;
        game.LevelReached += static level =>
        {
            Progress.LevelsInRowWithOutFail++;
            if (Services.GetLocalUserId() != null)
                Services.ReportScore(level, LevelBoard);
        };
        game.SoftResetBegins += () => unseen = null;
    }

    protected override void OnUpdate()
    {
        if (App.Clock.Now < nextCheckAt)
            return;
        nextCheckAt = App.Clock.Now + CheckInterval;
        foreach (var achievement in Achievement.Ribbons.SelectMany(ribbon => ribbon))
        {
            if (!achievement.IsReached || achievement.IsCompleted)
                continue;
            Complete(achievement);
            // If the player reaches several at once, only the last is shown here. The others are on the player's profile.
            unseen = achievement;
        }
        if (!UIGameWindow.IsQuiet)
            quietOnMapAt = App.Clock.Now + QuietSeconds;
        if (unseen == null || (App.Clock.Now < quietOnMapAt && !IsMachineQuiet))
            return;
        var shown = unseen;
        unseen = null;
        UIRibbonWindow.Show(shown, whenMissed: () =>
        {
            if (shownAgain != shown)
                unseen ??= shownAgain = shown;
        });
    }

    static bool IsMachineQuiet => UIMainController.Instance.GetWindow("SlotMachinePopup") is UISlotMachinePopup { IsQuiet: true };

    static void Complete(Achievement achievement)
    {
        var record = new AchievementData { id = (int)achievement.uid };
        Progress.CompletedAchievements.Add(record);
        if (Services.GetLocalUserId() != null)
            Services.ReportProgress(achievement.Keys, hasArrived => record.value = hasArrived);
    }
}
