namespace Hopreel.Engine.Interface;

/// <summary>The layouts that must be arranged before the next frame is drawn, because something in them has changed.</summary>
sealed class LayoutQueue
{
    // Arranging a layout may resize it, so that the layout around it must be arranged in another pass. More passes than this mean an endless loop.
    const int MaxPasses = 12;

    readonly HashSet<ILayout> waiting = [];
    readonly List<ILayout> now = [];

    public void Add(ILayout layout) => waiting.Add(layout);

    public void Arrange()
    {
        for (int pass = 0; waiting.Count > 0 && pass < MaxPasses; pass++)
        {
            now.AddRange(waiting);
            waiting.Clear();
            now.Sort(static (a, b) => b.Depth.CompareTo(a.Depth));
            foreach (var layout in now)
            {
                try
                {
                    layout.Arrange();
                }
                catch (Exception e)
                {
                    App.Log.Error($"layout {layout}", e);
                }
            }
            now.Clear();
        }
        waiting.Clear();
    }
}
