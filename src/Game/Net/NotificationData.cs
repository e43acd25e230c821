namespace Hopreel.Game.Net;

/// <summary>Answer to "state.wait". The server holds this request open until it has news for the player or a time limit is reached.</summary>
public sealed class NotificationData
{
    /// <summary>How many times the server has notified the player since the server was started.</summary>
    public int rings;

    /// <summary>When the server received its copy of the save, as Unix time in seconds. 0 if it has none.</summary>
    public long saved;
}
