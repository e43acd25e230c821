namespace Hopreel.Tests;

/// <summary>The steps of a random test run, to find out why it failed.</summary>
/// <param name="time">What is noted as the time of each step. Null for the seconds since the game was started.</param>
public sealed class Story(Func<string>? time = null)
{
    readonly List<string> steps = [];

    public void Tell(string what) => steps.Add($"{time?.Invoke() ?? $"{App.Clock.Now:0.00}"} {what}");

    /// <summary>The last 200 steps.</summary>
    public override string ToString() => string.Join("\n", steps.TakeLast(200));
}
