namespace Hopreel.Common.Ui.Windows;

/// <summary>A kind of window: its name, its type, and how to create one.</summary>
public sealed record WindowTemplate(string Name, Type Type, Func<UIBaseWindow> Build)
{
    static readonly PerRun<Dictionary<Type, string>> names = new(() => []);

    /// <summary>Whether the window is created during loading, so that it opens without a delay. For windows that the player is likely to open soon.</summary>
    public bool IsPreloaded { get; init; }

    public static WindowTemplate Of<T>(string name)
        where T : UIBaseWindow, new() => new(name, typeof(T), () =>
        {
            var window = new T();
            window.Layout();
            return window;
        });

    /// <summary>The name under which windows of this type are registered, or null.</summary>
    public static string? NameOf(Type type) => names.Value.GetValueOrDefault(type);

    /// <summary>Registers the window by its name and its type.</summary>
    public void Register()
    {
        App.Templates.Register(Name, Build);
        names.Value[Type] = Name;
    }
}
