namespace Hopreel.Phone;

/// <summary>A phone's game service, which collects the player's scores and achievements from all their games.</summary>
public interface ISocialServicePlatform
{
    /// <summary>Returns null if the player has not signed in.</summary>
    string? GetLocalUserId();

    void ReportScore(long score, string board);

    /// <param name="callback">Called with true if the report has arrived, or false if sending it has failed.</param>
    void ReportProgress(AchievementKeys achievement, Action<bool> callback);
}

/// <summary>The ids of one achievement.</summary>
/// <param name="Uid">The achievement's id in the game.</param>
/// <param name="GplayId">The achievement's id on Android.</param>
/// <param name="IosId">The achievement's id on iOS.</param>
public sealed record AchievementKeys(string Uid, string GplayId, string IosId);
