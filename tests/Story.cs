namespace Hopreel.Tests;

/// <summary>What has happened in a run that chance has written, for whoever wants to know why it ended badly.</summary>
public sealed class Story
{
    readonly List<string> steps = [];

    public void Tell(string what) => steps.Add($"{App.Clock.Now:0.00} {what}");

    /// <summary>Its end.</summary>
    public override string ToString() => string.Join("\n", steps.TakeLast(40));
}
