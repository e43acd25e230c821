namespace Hopreel.Phone;

/// <summary>A computer has no such service. The game shows itself what was achieved, and its save keeps it, so all that comes here has arrived.</summary>
sealed class OwnServices : ISocialServicePlatform
{
    public string? GetLocalUserId() => Device.Current.Id;

    public void ReportScore(long score, string board) => App.Log.Info($"{board}: {score}");

    public void ReportProgress(AchievementKeys achievement, Action<bool> callback) => callback(true);
}
