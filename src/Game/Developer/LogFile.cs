namespace Hopreel.Game.Developer;

/// <summary>
/// Keeps the log in a file, Log.txt among the game's data, for who tests the game far from a console. The switch stays as it is at
/// the next start, and what the run before has written is then LastLog.txt: whoever looks for a crash finds it there.
/// </summary>
public static class LogFile
{
    const string SwitchKey = "LogToFile";

    static readonly PerRun<Mirror?> running = new(() => null);

    public static string Place => Path.Combine(App.Current.Settings.DataFolder, "Log.txt");

    /// <summary>The log goes into the file, too.</summary>
    public static bool IsOn
    {
        get => running.Value != null;
        set
        {
            if (value == IsOn) return;
            if (value) Begin();
            else End();
            Preferences.SetInt(SwitchKey, value ? 1 : 0);
        }
    }

    /// <summary>Goes on as the last run has left it.</summary>
    public static void Wake()
    {
        if (!IsOn && (ResourceManager.GetGeneralSettings().ForceShowLogOnDevice || Preferences.GetInt(SwitchKey) == 1)) Begin();
    }

    static void Begin()
    {
        var mirror = running.Value = new(Place);
        App.Log.Written += mirror.Write;
    }

    static void End()
    {
        App.Log.Written -= running.Value!.Write;
        running.Value = null;
    }

    /// <summary>Lines may come from any thread.</summary>
    sealed class Mirror
    {
        readonly Lock turn = new();
        readonly string path;

        public Mirror(string path)
        {
            this.path = path;
            Try(() => { if (File.Exists(path)) File.Move(path, Path.Combine(Path.GetDirectoryName(path)!, "LastLog.txt"), overwrite: true); });
        }

        public void Write(LogLevel level, string text, string? trace)
        {
            string line = $"{DateTime.Now:HH:mm:ss.fff} {level}: {text}\n{(trace == null ? "" : trace + "\n")}";
            lock (turn) Try(() => File.AppendAllText(path, line));
        }

        // On a full disk lines are missing, and whoever has written them goes on.
        static void Try(Action write)
        {
            try { write(); }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException) { }
        }
    }
}
