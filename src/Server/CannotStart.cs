namespace Hopreel.Server;

/// <summary>The server cannot start because of a problem that the operator can solve, such as a locked database.</summary>
/// <param name="whatToDo">What is wrong and what the operator can do about it. It is shown after a colon.</param>
public sealed class CannotStart(string whatToDo, Exception? cause = null) : Exception(whatToDo, cause);
