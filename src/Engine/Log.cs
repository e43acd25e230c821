namespace Hopreel.Engine;

public enum LogLevel
{
    Info,
    Warning,
    Error,
}

/// <summary>The program's log. Stores nothing: each entry goes to the listeners of <see cref="Written"/>, such as the console or a test.</summary>
public sealed class Log
{
    /// <summary>Raised for each entry with its level, its text and, for errors, the stack trace with all inner exceptions.</summary>
    public event Action<LogLevel, string, string?>? Written;

    public void Info(string text) => Write(LogLevel.Info, text);

    public void Warn(string text) => Write(LogLevel.Warning, text);

    public void Error(string text) => Write(LogLevel.Error, text, Environment.StackTrace);

    public void Error(string where, Exception exception) =>
        Write(LogLevel.Error, $"{where}: {exception.GetType().Name}: {exception.Message}", exception.ToString());

    void Write(LogLevel level, string text, string? stack = null)
    {
        try
        {
            Written?.Invoke(level, text, stack);
        }
        // Ignored, because a failed log entry must not stop the code that logs. Happens if the console is redirected to a file on a full disk.
        catch (IOException) { }
    }
}
