namespace Hopreel.Common.Ui.Map.Travel;

/// <summary>Where the player is, and how far he has come.</summary>
public sealed class TravelData : BaseData
{
    /// <summary>How many fairs were opened to him, and the name of the one where he is; "" for the first.</summary>
    public int opened = 1;

    /// <inheritdoc cref="opened"/>
    public string current = "";
}
