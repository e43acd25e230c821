namespace Hopreel.Game.Developer;

/// <summary>
/// Writes warnings and errors to the file Log.txt in the game's data folder, because most players have no console. Testers can let it write all messages, which
/// the game remembers, also after a restart. Each start of the program renames an existing file to LastLog.txt, so that the log of a crash is not lost.
/// </summary>
public static class LogFile
{
    const string SwitchKey = "LogToFile";

    /// <summary>After this many characters, a run writes nothing more, because an error may repeat in every frame.</summary>
    const int MaxLength = 1_000_000;

    static readonly PerRun<Writer> writer = new(() => new(App.Current.Settings));

    /// <summary>Whether the file gets all messages, not only warnings and errors.</summary>
    public static bool HasAllMessages
    {
        get => writer.Value.WritesAll;
        set
        {
            writer.Value.WritesAll = value;
            Preferences.SetInt(SwitchKey, value ? 1 : 0);
        }
    }

    /// <summary>Starts writing. In a released game, only the settings decide about all messages, because it has no switch to turn them off again.</summary>
    public static void Start()
    {
        // First, so that the file also tells if the preferences cannot be read.
        App.Log.Written += writer.Value.Write;
        var settings = ResourceManager.GetGeneralSettings();
        writer.Value.WritesAll = settings.ForceShowLogOnDevice || (!settings.IsReleased && Preferences.GetInt(SwitchKey) == 1);
    }

    /// <summary>Writes the file. Log lines may come from any thread.</summary>
    sealed class Writer
    {
        readonly Lock turn = new();
        readonly string path;
        int length;

        public Writer(AppSettings settings)
        {
            path = Path.Combine(settings.DataFolder, "Log.txt");
            // After a change of players, the new run continues the file of the previous one.
            if (settings.Begin == null && File.Exists(path))
                Try(() => File.Move(path, Path.Combine(settings.DataFolder, "LastLog.txt"), overwrite: true));
        }

        public bool WritesAll { get; set; }

        public void Write(LogLevel level, string text, string? trace)
        {
            if (level == LogLevel.Info && !WritesAll)
                return;
            string entry = $"{DateTime.Now:yyyy-MM-dd HH:mm:ss.fff} {level}: {text}\n{(trace == null ? "" : trace + "\n")}";
            lock (turn)
            {
                if (length > MaxLength)
                    return;
                length += entry.Length;
                Try(() => File.AppendAllText(path, entry));
            }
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
