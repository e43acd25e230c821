namespace Hopreel.Game.Net;

/// <summary>Answer to "state.check": what is new for the player on the server.</summary>
public sealed class CheckData
{
    /// <summary>Number of requests for help and of gifts that wait for the player on the server.</summary>
    public int requests,
        gifts;

    /// <summary>Id of the newest request or gift.</summary>
    public int newest;

    /// <summary>Number of new messages in the clan chat that concern the player.</summary>
    public int clan;

    /// <summary>Tags of the player's clan and of its leader. Both are empty if the player is in no clan.</summary>
    public string clantag = "",
        foundertag = "";

    /// <summary>Payments made on the social network's page whose goods are missing in the server's copy of the save.</summary>
    public List<PaymentsData> payments = [];

    /// <summary>Whether this server accepts the social network's confirmation of payments.</summary>
    public bool paypage;

    /// <summary>Date of the server's copy of the save; 0 if there is none.</summary>
    public long saved;

    /// <summary>The server's time, in milliseconds since 1970.</summary>
    public long ts;
}
