namespace Hopreel.Engine;

public enum LogLevel { Info, Warning, Error }

/// <summary>What the program says of itself. Lines go to whoever listens: the console, a file, a test.</summary>
public sealed class Log
{
    public event Action<LogLevel, string, string?>? Written;

    public void Info(string text) => Write(LogLevel.Info, text);

    public void Warn(string text) => Write(LogLevel.Warning, text);

    public void Error(string text) => Write(LogLevel.Error, text, Environment.StackTrace);

    public void Error(string where, Exception exception) =>
        Write(LogLevel.Error, $"{where}: {exception.GetType().Name}: {exception.Message}", exception.StackTrace);

    void Write(LogLevel level, string text, string? stack = null)
    {
        try { Written?.Invoke(level, text, stack); }
        // The console may be a file on a full disk. Whoever tells of a fault goes on all the same.
        catch (IOException) { }
    }
}
