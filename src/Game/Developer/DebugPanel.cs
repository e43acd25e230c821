using System.Collections.Concurrent;
using Hopreel.Game.Net;

namespace Hopreel.Game.Developer;

/// <summary>
/// Collects what developers want to see while the game runs: warnings and errors of the log, figures such as the memory in use, and any values that
/// are reported with <c>DebugPanel.Log("Speed", "Reels", speed);</c>. <see cref="DebugPanelViewport"/> shows them if the settings allow it.
/// </summary>
public sealed class DebugPanel : SceneSingleton<DebugPanel>
{
    public const string Error = "Error",
        Warning = "Warning",
        Figures = "System";

    /// <summary>Seconds between two updates of the program's own figures.</summary>
    const double SecondsBetweenFigures = .5;

    /// <summary>Limits the memory in use if some code logs a different line in every frame.</summary>
    const int MaxFields = 500;

    readonly ConcurrentQueue<Field> loggedFields = new();
    double nextFigures,
        sceneChangedAt,
        previousSceneSeconds;
    DebugPanelViewport? view;

    /// <summary>All fields by name. Log messages with the same text and stack trace share one field.</summary>
    public Dictionary<string, Field> parameters { get; } = [];

    /// <summary>All categories so far, and whether each is visible.</summary>
    public SortedDictionary<string, bool> categories { get; } = new(StringComparer.Ordinal);

    /// <summary>Whether warnings and errors of the log are ignored.</summary>
    public bool ignoreDefLog { get; private set; }

    /// <summary>Increases whenever the fields, the categories or their visibility change.</summary>
    public int ChangeCount { get; private set; }

    public int CountOf(string category) => parameters.Values.Count(field => field.category == category);

    /// <summary>Shows a value under its name and replaces the previous value. Does nothing if there is no panel.</summary>
    public static void Log(string name, string category, object? value, string trace = "")
    {
        if (HasInstance)
            Instance.Set(new(name, $"{value}", category, trace));
    }

    public void Clear()
    {
        parameters.Clear();
        categories.Clear();
        ChangeCount++;
    }

    public void IngorDefLog(bool ignore)
    {
        ignoreDefLog = ignore;
        foreach (var field in parameters.Values.Where(static field => IsDeflog(field.category)).ToArray())
            parameters.Remove(field.name);
        categories.Remove(Error);
        categories.Remove(Warning);
        ChangeCount++;
    }

    public void TurnAll(bool visible)
    {
        foreach (string category in categories.Keys.ToArray())
            categories[category] = visible;
        ChangeCount++;
    }

    public void ToggleCategory(string category)
    {
        categories[category] = !categories[category];
        ChangeCount++;
    }

    static bool IsDeflog(string category) => category is Error or Warning;

    protected override void Init() =>
        App.Scenes.Changed += (_, _) => (previousSceneSeconds, sceneChangedAt) = (App.Clock.RealNow - sceneChangedAt, App.Clock.RealNow);

    protected override void OnEnable() => App.Log.Written += HandleLog;

    protected override void OnDisable() => App.Log.Written -= HandleLog;

    protected override void OnUpdate()
    {
        while (loggedFields.TryDequeue(out var field))
            if (!ignoreDefLog)
                Set(field);

        // Checked in every frame, because the game server may allow the panel only after the game has started.
        bool isAllowed = ResourceManager.GetGeneralSettings().HasDebugPanel;
        if (isAllowed != view.Exists())
        {
            if (isAllowed)
                view = App.Root.Add(new DebugPanelViewport(this));
            else
                view!.Destroy();
        }
        if (isAllowed && App.Clock.RealNow >= nextFigures)
            ShowFigures();
    }

    // May be called on any thread, so the message waits for the next frame.
    void HandleLog(LogLevel level, string text, string? trace)
    {
        if (level != LogLevel.Info)
            loggedFields.Enqueue(new($"{HashCode.Combine(trace, text)}", text, level == LogLevel.Error ? Error : Warning, trace ?? ""));
    }

    void Set(Field field)
    {
        if (parameters.TryGetValue(field.name, out var known) && known == field)
            return;
        if (known == null && parameters.Count >= MaxFields)
            return;
        parameters[field.name] = field;
        categories.TryAdd(field.category, true);
        ChangeCount++;
    }

    void ShowFigures()
    {
        nextFigures = App.Clock.RealNow + SecondsBetweenFigures;
        Log("Version", Figures, AppUtils.GetGameVersion());
        Log("Player", Figures, $"#{AppUtils.GetUserTag()}, level {GameController.Instance?.Level}");
        Log("Memory", Figures, $"{Environment.WorkingSet >> 20} MB, of it {GC.GetTotalMemory(false) >> 20} MB of objects");
        Log("Windows", Figures, UIMainController.HasInstance ? UIMainController.Instance.GetAllActiveWindowNameId() : "");
        Log("Scene", Figures, $"{App.Scenes.Active}, previous one open for {previousSceneSeconds:f1} s");
        Log("Day", Figures, $"{DateTimeUtils.UnixTimeToDateTime(DateTimeUtils.GetCurrentLocalTime()):ddd yyyy-MM-dd HH:mm}");
        Log("Game server", Figures, GameServer.Instance is { IsOnline: true } ? ResourceManager.GetGeneralSettings().GetBaseURL() : "offline");
    }

    public sealed record Field(string name, string value, string category, string trace);
}
