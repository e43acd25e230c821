using Hopreel.Phone;

namespace Hopreel.Tests;

/// <summary>Remembers what the player should have seen, and when.</summary>
sealed class FakeNotifications : INotifications
{
    public readonly List<string> Shown = [];

    /// <summary>Whether the last one still stands there.</summary>
    public bool IsShown { get; private set; }

    public void Show(string title, string text, string picture)
    {
        Assert.True(File.Exists(picture), picture);
        Assert.DoesNotContain("#!#", title + text);
        Shown.Add($"{App.Clock.Local:d HH:mm} {title}");
        IsShown = true;
    }

    public void Clear() => IsShown = false;
}
