namespace Hopreel.Game.Net;

/// <summary>The server's answer to whoever waits for news.</summary>
public sealed class BellData
{
    /// <summary>How often there was any since the server has started.</summary>
    public int rings;
}
