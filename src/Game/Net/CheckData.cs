namespace Hopreel.Game.Net;

/// <summary>Answer to "state.check": what is new for the player on the server.</summary>
public sealed class CheckData
{
    /// <summary>Number of requests for help that wait for the player on the server.</summary>
    public int requests;

    /// <summary>Number of gifts that wait for the player on the server.</summary>
    public int gifts;

    /// <summary>Id of the newest request or gift.</summary>
    public int newest;

    /// <summary>Number of messages in the clan chat that concern the player and that they have not seen yet.</summary>
    public int clan;

    /// <summary>Tag of the player's clan. Empty if the player is in no clan.</summary>
    public string clantag = "";

    /// <summary>Tag of the leader of the player's clan. Empty if the player is in no clan.</summary>
    public string foundertag = "";

    /// <summary>Payments made on the social network's page whose goods are missing in the server's copy of the save.</summary>
    public List<PaymentsData> payments = [];

    /// <summary>Whether this server accepts the social network's confirmation of payments.</summary>
    public bool paypage;

    /// <summary>When the server received its copy of the save, as Unix time in seconds. 0 if it has none.</summary>
    public long saved;

    /// <summary>The server's time, as Unix time in milliseconds.</summary>
    public long ts;
}
