namespace Hopreel.Common.Ui.Map.Travel;

/// <summary>The part of the save for the player's journey from fair to fair.</summary>
public sealed class TravelData : BaseData
{
    /// <summary>How many fairs are open, and the name of the fair where the player is; "" for the first one.</summary>
    public int opened = 1;

    /// <inheritdoc cref="opened"/>
    public string current = "";
}
