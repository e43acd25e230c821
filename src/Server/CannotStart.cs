namespace Hopreel.Server;

/// <summary>Something around a server keeps it from starting.</summary>
/// <param name="whatToDo">Says so to whoever has begun it, and what helps.</param>
public sealed class CannotStart(string whatToDo, Exception? cause = null) : Exception(whatToDo, cause);
