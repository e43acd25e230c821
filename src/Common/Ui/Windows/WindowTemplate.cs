namespace Hopreel.Common.Ui.Windows;

/// <summary>A kind of window: its name, its type, and how one is made.</summary>
public sealed record WindowTemplate(string Name, Type Type, Func<UIBaseWindow> Build)
{
    static readonly PerRun<Dictionary<Type, string>> names = new(() => []);

    /// <summary>A player is likely to open it soon: made behind the loading bar, it opens without a hitch.</summary>
    public bool OpensEarly { get; init; }

    public static WindowTemplate Of<T>(string name) where T : UIBaseWindow, new() => new(name, typeof(T), () =>
    {
        var window = new T();
        window.Layout();
        return window;
    });

    /// <summary>The name under which windows of that type are known.</summary>
    public static string? NameOf(Type type) => names.Value.GetValueOrDefault(type);

    /// <summary>Makes it known by its name and its type.</summary>
    public void Register()
    {
        App.Templates.Register(Name, Build);
        names.Value[Type] = Name;
    }
}
