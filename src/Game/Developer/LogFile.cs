namespace Hopreel.Game.Developer;

/// <summary>
/// Writes the log to the file Log.txt in the game's data folder, for testers who have no console. The game remembers whether the log file
/// is on, also after a restart. When writing begins, an existing file is renamed to LastLog.txt, so that the log of a crash is not lost.
/// </summary>
public static class LogFile
{
    const string SwitchKey = "LogToFile";

    static readonly PerRun<Writer?> writer = new(() => null);

    public static string FilePath => Path.Combine(App.Current.Settings.DataFolder, "Log.txt");

    public static bool IsOn
    {
        get => writer.Value != null;
        set
        {
            if (value == IsOn)
                return;
            if (value)
                Begin();
            else
                End();
            Preferences.SetInt(SwitchKey, value ? 1 : 0);
        }
    }

    /// <summary>
    /// Starts writing if the settings ask for it, or if the log file was on in the last run. A released game follows only the settings, because it has no
    /// switch to turn the log file off again.
    /// </summary>
    public static void StartIfEnabled()
    {
        var settings = ResourceManager.GetGeneralSettings();
        if (!IsOn && (settings.ForceShowLogOnDevice || (!settings.IsReleased && Preferences.GetInt(SwitchKey) == 1)))
            Begin();
    }

    static void Begin()
    {
        var newWriter = writer.Value = new(FilePath);
        App.Log.Written += newWriter.Write;
    }

    static void End()
    {
        App.Log.Written -= writer.Value!.Write;
        writer.Value = null;
    }

    /// <summary>Writes the file. Log lines may come from any thread.</summary>
    sealed class Writer
    {
        readonly Lock turn = new();
        readonly string path;

        public Writer(string path)
        {
            this.path = path;
            Try(() =>
            {
                if (File.Exists(path))
                    File.Move(path, Path.Combine(Path.GetDirectoryName(path)!, "LastLog.txt"), overwrite: true);
            });
        }

        public void Write(LogLevel level, string text, string? trace)
        {
            string line = $"{DateTime.Now:HH:mm:ss.fff} {level}: {text}\n{(trace == null ? "" : trace + "\n")}";
            lock (turn)
                Try(() => File.AppendAllText(path, line));
        }

        // Ignores errors, for example if the disk is full, because they must not disturb the code that writes to the log. The lines are lost.
        static void Try(Action write)
        {
            try
            {
                write();
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException) { }
        }
    }
}
