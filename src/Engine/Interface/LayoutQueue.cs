namespace Hopreel.Engine.Interface;

/// <summary>The layouts that something changed in since they were last arranged.</summary>
sealed class LayoutQueue
{
    // Arranging one layout may resize it and so ask for the one around it; deeper nesting than this is a loop.
    const int MostPasses = 12;

    readonly HashSet<ILayout> asked = [];
    readonly List<ILayout> now = [];

    public void Ask(ILayout layout) => asked.Add(layout);

    public void Arrange()
    {
        for (int pass = 0; asked.Count > 0 && pass < MostPasses; pass++)
        {
            now.AddRange(asked);
            asked.Clear();
            now.Sort(static (a, b) => b.Depth.CompareTo(a.Depth));
            foreach (var layout in now)
            {
                try { layout.Arrange(); }
                catch (Exception e) { App.Log.Error($"layout {layout}", e); }
            }
            now.Clear();
        }
        asked.Clear();
    }
}
