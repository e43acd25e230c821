using System.Globalization;

namespace Hopreel.Game.Seasonal.Tournaments;

/// <summary>The game server's answer about a tournament: its state for the player or their clan.</summary>
public sealed class RemoteTriggerS
{
    public RemoteTriggerType triggertype;

    /// <summary>Whether the player takes part. After a claim: whether there was a prize.</summary>
    public bool tagbool;

    public SocialEventState tagint;

    /// <summary>When this state ends, in seconds since 1970.</summary>
    public long taglong;

    /// <summary>Ends with "_" and the rank. The first rank is 0.</summary>
    public string tagstring = "";

    /// <summary>The first rank is 0; −1 for no rank.</summary>
    public int Rank => int.TryParse(tagstring.Split('_')[^1], CultureInfo.InvariantCulture, out int rank) ? rank : -1;
}
