namespace Hopreel.Phone;

/// <summary>A phone's game service, which collects the player's scores and achievements from all their games.</summary>
public interface ISocialServicePlatform
{
    /// <summary>Returns null if the player has not signed in.</summary>
    string? GetLocalUserId();

    void ReportScore(long score, string board);

    /// <param name="callback">Called with whether the report has arrived.</param>
    void ReportProgress(AchievementKeys achievement, Action<bool> callback);
}

/// <summary>The ids of one achievement.</summary>
/// <param name="Uid">Its id in the game.</param>
/// <param name="GplayId">Its id on Android.</param>
/// <param name="IosId">Its id on iOS.</param>
public sealed record AchievementKeys(string Uid, string GplayId, string IosId);
