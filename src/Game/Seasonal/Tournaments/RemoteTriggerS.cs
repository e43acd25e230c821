using System.Globalization;

namespace Hopreel.Game.Seasonal.Tournaments;

/// <summary>How a tournament stands for the player, or for his clan.</summary>
public sealed class RemoteTriggerS
{
    public RemoteTriggerType triggertype;

    /// <summary>Takes part; after a claim, whether there is a reward.</summary>
    public bool tagbool;

    public SocialEventState tagint;

    /// <summary>When this state ends, in seconds.</summary>
    public long taglong;

    /// <summary>Ends in "_" and the rank, from 0 on.</summary>
    public string tagstring = "";

    /// <summary>From 0 on; −1 for none.</summary>
    public int Rank => int.TryParse(tagstring.Split('_')[^1], CultureInfo.InvariantCulture, out int rank) ? rank : -1;
}
