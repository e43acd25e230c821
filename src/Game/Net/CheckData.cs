namespace Hopreel.Game.Net;

/// <summary>What has come for the player in the meantime.</summary>
public sealed class CheckData
{
    /// <summary>Calls for help and gifts that wait for him on the server.</summary>
    public int requests, gifts;

    /// <summary>The number of the one that came last.</summary>
    public int newest;

    /// <summary>What is new in the talk of his clan and concerns him.</summary>
    public int clan;

    /// <summary>His clan there, and who leads it; both empty if he has none.</summary>
    public string clantag = "", foundertag = "";

    /// <summary>What he has paid for on the social network's page, and his save there lacks.</summary>
    public List<PaymentsData> payments = [];

    /// <summary>Whether that server takes the network's word for what was paid.</summary>
    public bool paypage;

    /// <summary>The date of its copy of his save; 0 if it has none.</summary>
    public long saved;

    /// <summary>The server's time, in milliseconds.</summary>
    public long ts;
}
