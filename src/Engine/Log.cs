namespace Hopreel.Engine;

public enum LogLevel { Info, Warning, Error }

/// <summary>What the program says of itself. Lines go to whoever listens: the console, a file, a test.</summary>
public sealed class Log
{
    public event Action<LogLevel, string, string?>? Written;

    public void Info(string text) => Written?.Invoke(LogLevel.Info, text, null);

    public void Warn(string text) => Written?.Invoke(LogLevel.Warning, text, null);

    public void Error(string text) => Written?.Invoke(LogLevel.Error, text, Environment.StackTrace);

    public void Error(string where, Exception exception) =>
        Written?.Invoke(LogLevel.Error, $"{where}: {exception.GetType().Name}: {exception.Message}", exception.StackTrace);
}
