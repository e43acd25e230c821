using System.Globalization;

namespace Hopreel.Game.Seasonal.Tournaments;

/// <summary>The game server's answer about a tournament: its state for the player or their clan.</summary>
public sealed class RemoteTriggerS
{
    public RemoteTriggerType triggertype;

    /// <summary>Whether the player takes part. After a claim: whether there was a result to take.</summary>
    public bool tagbool;

    public SocialEventState tagint;

    /// <summary>The Unix time at which the state in <see cref="tagint"/> ends. While a result is waiting: when its round ended.</summary>
    public long taglong;

    /// <summary>Ends with "_" and the rank. The first rank is 0. Empty if the player does not take part.</summary>
    public string tagstring = "";

    /// <summary>How much the player had ever collected when they joined the round. 0 if they do not take part. Null from older servers.</summary>
    public long? start;

    /// <summary>
    /// The Unix time until which counts what the player collects, also while an earlier result waits. 0 if the player does not take part in a running round.
    /// </summary>
    public long countsuntil;

    /// <summary>The Unix time at which the running round began or, between two rounds, the next one begins. 0 from older servers.</summary>
    public long roundbegin;

    /// <summary>The Unix time at which the round that began at <see cref="roundbegin"/> ends. 0 from older servers.</summary>
    public long roundend;

    /// <summary>The rank of the player or their clan. The first rank is 0. −1 if there is no rank.</summary>
    public int Rank => int.TryParse(tagstring.Split('_')[^1], CultureInfo.InvariantCulture, out int rank) ? rank : -1;
}
