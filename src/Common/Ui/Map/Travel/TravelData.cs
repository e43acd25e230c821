namespace Hopreel.Common.Ui.Map.Travel;

/// <summary>The part of the saved game for the player's journey from fair to fair (the maps).</summary>
public sealed class TravelData : BaseData
{
    /// <summary>How many fairs are open to the player.</summary>
    public int opened = 1;

    /// <summary>Name of the fair where the player is; "" for the first one.</summary>
    public string current = "";
}
