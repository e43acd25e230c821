namespace Hopreel.Phone;

/// <summary>Where a phone keeps what its owner has achieved in all his games.</summary>
public interface ISocialServicePlatform
{
    /// <summary>Null for who has not signed in.</summary>
    string? GetLocalUserId();

    void ReportScore(long score, string board);

    /// <param name="callback">Hears whether it has arrived.</param>
    void ReportProgress(AchievementKeys achievement, Action<bool> callback);
}

/// <param name="Uid">What the game calls it.</param>
/// <param name="GplayId">What one kind of phone calls it.</param>
/// <param name="IosId">The same elsewhere.</param>
public sealed record AchievementKeys(string Uid, string GplayId, string IosId);
