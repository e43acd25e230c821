namespace Hopreel.Game.Ui.Windows;

/// <summary>A kind of window: its name, its type, and how one is made.</summary>
public sealed record WindowTemplate(string Name, Type Type, Func<UIBaseWindow> Build)
{
    /// <summary>A player is likely to open it soon: made behind the loading bar, it opens without a hitch.</summary>
    public bool OpensEarly { get; init; }

    public static WindowTemplate Of<T>(string name) where T : UIBaseWindow, new() => new(name, typeof(T), () =>
    {
        var window = new T();
        window.Layout();
        return window;
    });
}
