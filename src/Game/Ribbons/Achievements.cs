using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Slot.View;
using Hopreel.Phone;

namespace Hopreel.Game.Ribbons;

/// <summary>Sees what the player achieves. A ribbon glides in for it as soon as nothing else wants his eyes, and the game services hear of it.</summary>
public sealed class Achievements : SceneSingleton<Achievements>
{
    /// <summary>What the game services call the ranking by levels.</summary>
    const string LevelBoard = "LevelRank";

    /// <summary>Seconds from one look to the next.</summary>
    const float Pace = .5f;

    double nextLook;
    Achievement? unseen;

    static ISocialServicePlatform Services => Device.GameServices;

    static ProgressData Progress => StorageController.Progress;

    protected override void Init()
    {
        var game = GameController.Instance!;
        game.OnLoseLife += static () => Progress.LevelsInRowWithOutFail = 0;
        game.LevelReached += static level =>
        {
            Progress.LevelsInRowWithOutFail++;
            if (Services.GetLocalUserId() != null) Services.ReportScore(level, LevelBoard);
        };
        game.SoftResetBegins += () => unseen = null;
    }

    protected override void OnUpdate()
    {
        if (App.Clock.Now < nextLook) return;
        nextLook = App.Clock.Now + Pace;
        foreach (var achievement in Achievement.Ribbons.SelectMany(ribbon => ribbon))
        {
            if (!achievement.IsReached || achievement.IsCompleted) continue;
            Complete(achievement);
            // Of several at once he sees the last, and the others on his page.
            unseen = achievement;
        }
        if (unseen == null || !IsQuiet) return;
        UIRibbonWindow.Show(unseen);
        unseen = null;
    }

    static bool IsQuiet => UIGameWindow.IsQuiet || UIMainController.Instance.GetWindow("SlotMachinePopup") is UISlotMachinePopup { IsQuiet: true };

    static void Complete(Achievement achievement)
    {
        var record = new AchievementData { id = (int)achievement.uid };
        Progress.CompletedAchievements.Add(record);
        if (Services.GetLocalUserId() != null) Services.ReportProgress(achievement.Keys, hasArrived => record.value = hasArrived);
    }
}
