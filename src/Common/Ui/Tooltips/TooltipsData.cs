namespace Hopreel.Common.Ui.Tooltips;

/// <summary>What the player has been told and asked already.</summary>
public sealed class TooltipsData : BaseData
{
    public Dictionary<string, Shown> shown = [];

    public struct Shown
    {
        public int times, lastTime;
    }
}
