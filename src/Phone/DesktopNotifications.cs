using Tmds.DBus.Protocol;

namespace Hopreel.Phone;

/// <summary>Shows notifications on a Linux desktop, over D-Bus. The calls run on other threads, because the bus may be slow, hang or be gone.</summary>
public sealed class DesktopNotifications : INotifications, IDisposable
{
    const string Service = "org.freedesktop.Notifications",
        Path = "/org/freedesktop/Notifications";

    static readonly TimeSpan callTimeout = TimeSpan.FromSeconds(10),
        exitTimeout = TimeSpan.FromSeconds(.3);

    readonly DBusConnection bus;
    readonly Action<string> log;
    Task work = Task.CompletedTask;
    IDisposable? clicks;
    uint shownId;
    bool wasClicked;

    /// <param name="log">Logs an error. Called from any thread.</param>
    public DesktopNotifications(string address, Action<string> log) => (bus, this.log) = (new(new DBusConnectionOptions(address) { AutoConnect = true }), log);

    /// <summary>Returns null if this is not Linux, or if there is no D-Bus session.</summary>
    public static DesktopNotifications? Open(Action<string> log) => OperatingSystem.IsLinux() && DBusAddress.Session is { } address ? new(address, log) : null;

    /// <summary>Whether the player has clicked on a notification since the last call.</summary>
    public bool WasClicked() => Interlocked.Exchange(ref wasClicked, false);

    public void Show(string title, string text, string picture) =>
        Enqueue(async () =>
        {
            clicks ??= await bus.WatchSignalAsync(Service, Path, Service, "ActionInvoked", ReadId, OnClicked, ObserverFlags.None, emitOnCapturedContext: false);
            shownId = await bus.CallMethodAsync(Notify(title, text, picture), ReadId);
        });

    public void Clear() =>
        Enqueue(async () =>
        {
            if (shownId == 0)
                return;
            await bus.CallMethodAsync(Close(shownId));
            shownId = 0;
        });

    public void Dispose()
    {
        // Removes the notification, because a click on it would do nothing after the game has ended.
        Clear();
        work.Wait(exitTimeout);
        bus.Dispose();
    }

    // Runs the calls one after another.
    void Enqueue(Func<Task> step) =>
        work = work.ContinueWith(
                async _ =>
                {
                    try
                    {
                        await step().WaitAsync(callTimeout);
                    }
                    catch (Exception e)
                    {
                        log($"notifications: {e.Message}");
                    }
                },
                TaskScheduler.Default
            )
            .Unwrap();

    static uint ReadId(Message message, object? state) => message.GetBodyReader().ReadUInt32();

    void OnClicked(Notification<uint> click)
    {
        if (click.HasValue && click.Value == shownId)
            wasClicked = true;
    }

    MessageBuffer Notify(string title, string text, string picture)
    {
        using var call = bus.GetMessageWriter();
        call.WriteMethodCallHeader(Service, Path, Service, "Notify", "susssasa{sv}i");
        call.WriteString("Hopreel");
        call.WriteUInt32(shownId);
        call.WriteString(new Uri(picture).AbsoluteUri);
        call.WriteString(title);
        call.WriteString(text);
        // The action for a click on the notification itself. Desktops do not show its name.
        call.WriteArray((string[])["default", title]);
        call.WriteDictionary(new Dictionary<string, VariantValue>());
        call.WriteInt32(-1);
        return call.CreateMessage();
    }

    MessageBuffer Close(uint id)
    {
        using var call = bus.GetMessageWriter();
        call.WriteMethodCallHeader(Service, Path, Service, "CloseNotification", "u");
        call.WriteUInt32(id);
        return call.CreateMessage();
    }
}
