namespace Hopreel.Tests;

/// <summary>The steps of a random test run, to find out why it failed.</summary>
public sealed class Story
{
    readonly List<string> steps = [];

    public void Tell(string what) => steps.Add($"{App.Clock.Now:0.00} {what}");

    /// <summary>The last 200 steps.</summary>
    public override string ToString() => string.Join("\n", steps.TakeLast(200));
}
