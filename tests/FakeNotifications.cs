using Hopreel.Phone;

namespace Hopreel.Tests;

/// <summary>Records the notifications that the game shows, each with its day and time.</summary>
sealed class FakeNotifications : INotifications
{
    public readonly List<string> Shown = [];

    /// <summary>Whether the last notification is still on the screen.</summary>
    public bool IsShown { get; private set; }

    public void Show(string title, string text, string picture)
    {
        Assert.True(File.Exists(picture), picture);
        Assert.DoesNotContain("#!#", title + text);
        Shown.Add($"{App.Clock.LocalTime:d HH:mm} {title}");
        IsShown = true;
    }

    public void Clear() => IsShown = false;
}
