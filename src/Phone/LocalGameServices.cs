namespace Hopreel.Phone;

/// <summary>
/// Takes the place of a phone's game service, which a desktop computer does not have. The game itself shows and saves the
/// player's achievements, so every report counts as delivered.
/// </summary>
sealed class LocalGameServices : ISocialServicePlatform
{
    public string? GetLocalUserId() => Device.Current.Id;

    public void ReportScore(long score, string board) => App.Log.Info($"{board}: {score}");

    public void ReportProgress(AchievementKeys achievement, Action<bool> callback) => callback(true);
}
