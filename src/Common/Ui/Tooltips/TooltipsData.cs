namespace Hopreel.Common.Ui.Tooltips;

/// <summary>The part of the save that says which tooltips were shown, how often, and when last.</summary>
public sealed class TooltipsData : BaseData
{
    public Dictionary<string, Shown> shown = [];

    public struct Shown
    {
        public int times,
            lastTime;
    }
}
