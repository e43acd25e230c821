using System.Collections.Concurrent;
using Hopreel.Game.Net;

namespace Hopreel.Game.Developer;

/// <summary>
/// Collects what those who make the game want to see while it runs: the log's warnings and errors, figures of the program, and whatever
/// <c>DebugPanel.Log("Speed", "Reels", speed);</c> tells. <see cref="DebugPanelViewport"/> shows it where the settings allow that.
/// </summary>
public sealed class DebugPanel : SceneSingleton<DebugPanel>
{
    public const string Error = "Error", Warning = "Warning", Figures = "System";

    /// <summary>Seconds between two looks at the program's own figures.</summary>
    const double FigureTime = .5;

    /// <summary>Who logs another line in each frame must not fill the memory.</summary>
    const int MostFields = 500;

    readonly ConcurrentQueue<Field> heard = new();
    double nextFigures;
    DebugPanelViewport? view;

    /// <summary>What is known, by name. The same message from the same place is one field.</summary>
    public Dictionary<string, Field> parameters { get; } = [];

    /// <summary>Every category met, and whether it shows.</summary>
    public SortedDictionary<string, bool> categories { get; } = new(StringComparer.Ordinal);

    /// <summary>Warnings and errors of the log are left out.</summary>
    public bool ignoreDefLog { get; private set; }

    /// <summary>Rises with every change.</summary>
    public int Changes { get; private set; }

    public int CountOf(string category) => parameters.Values.Count(field => field.category == category);

    /// <summary>Shows a value under its name, in place of the one before. Where there is no panel, nothing happens.</summary>
    public static void Log(string name, string category, object? value, string trace = "")
    {
        if (HasInstance) Instance!.Set(new(name, $"{value}", category, trace));
    }

    public void Clear()
    {
        parameters.Clear();
        categories.Clear();
        Changes++;
    }

    public void IngorDefLog(bool ignore)
    {
        ignoreDefLog = ignore;
        foreach (var field in parameters.Values.Where(static field => IsDeflog(field.category)).ToArray()) parameters.Remove(field.name);
        categories.Remove(Error);
        categories.Remove(Warning);
        Changes++;
    }

    public void TurnAll(bool visible)
    {
        foreach (string category in categories.Keys.ToArray()) categories[category] = visible;
        Changes++;
    }

    public void Turn(string category)
    {
        categories[category] = !categories[category];
        Changes++;
    }

    static bool IsDeflog(string category) => category is Error or Warning;

    protected override void OnEnable() => App.Log.Written += HandleLog;

    protected override void OnDisable() => App.Log.Written -= HandleLog;

    protected override void OnUpdate()
    {
        while (heard.TryDequeue(out var field))
            if (!ignoreDefLog) Set(field);

        // The game server may allow it later.
        bool isAllowed = ResourceManager.GetGeneralSettings().HasDebugPanel;
        if (isAllowed != view.Exists())
        {
            if (isAllowed) view = App.Root.Add(new DebugPanelViewport(this));
            else view!.Destroy();
        }
        if (isAllowed && App.Clock.RealNow >= nextFigures) TellFigures();
    }

    // Also from other threads, so it is looked at in the next frame.
    void HandleLog(LogLevel level, string text, string? trace)
    {
        if (level != LogLevel.Info) heard.Enqueue(new($"{HashCode.Combine(trace, text)}", text, level == LogLevel.Error ? Error : Warning, trace ?? ""));
    }

    void Set(Field field)
    {
        if (parameters.TryGetValue(field.name, out var known) && known == field) return;
        if (known == null && parameters.Count >= MostFields) return;
        parameters[field.name] = field;
        categories.TryAdd(field.category, true);
        Changes++;
    }

    void TellFigures()
    {
        nextFigures = App.Clock.RealNow + FigureTime;
        Log("Memory", Figures, $"{Environment.WorkingSet >> 20} MB, of it {GC.GetTotalMemory(false) >> 20} MB of objects");
        Log("Windows", Figures, UIMainController.HasInstance ? UIMainController.Instance.GetAllActiveWindowNameId() : "");
        Log("Scene", Figures, App.Scenes.Active);
        Log("Day", Figures, $"{DateTimeUtils.UnixTimeToDateTime(DateTimeUtils.GetCurrentLocalTime()):ddd yyyy-MM-dd HH:mm}");
        Log("Game server", Figures, GameServer.Instance is { IsOnline: true } ? ResourceManager.GetGeneralSettings().GetBaseURL() : "offline");
    }

    public sealed record Field(string name, string value, string category, string trace);
}
