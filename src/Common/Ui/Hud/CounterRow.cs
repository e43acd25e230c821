namespace Hopreel.Common.Ui.Hud;

/// <summary>
/// Places counters side by side, and makes them narrower if there are many. When a counter is added or removed, the others glide to their new places, because
/// a reward may be flying to them.
/// </summary>
public abstract class CounterRow(float gap) : Row(gap)
{
    const float GlideSeconds = .35f;

    /// <summary>The smallest share of their width that texts get. The whole row shrinks rather than squeeze them further, so that they stay readable.</summary>
    const float MinTextShare = .7f;

    /// <summary>How far each counter was from its new place when its glide began, and how much wider it was.</summary>
    readonly Dictionary<SceneObject, (float X, float Width)> glideStarts = [];

    /// <summary>How much larger the row was when the glide began.</summary>
    float glideScale;

    /// <summary>How much of their glide the counters still have before them, from 1 to 0.</summary>
    Spring glideLeft;

    /// <summary>The width available for all counters together.</summary>
    public float TotalWidth { get; init; } = Screen.CanvasWidth - 60;

    protected override void OnUpdate()
    {
        if (glideLeft.Step(0, GlideSeconds, bounce: 0, App.Clock.Delta))
            RequestLayout();
    }

    /// <summary>Adds or removes a counter, and lets the others glide.</summary>
    protected void Glide(Action change)
    {
        // Several counters may change in the same frame.
        Arrange();
        float scaleBefore = Scale;
        var before = Children.ToDictionary(static counter => counter, static counter => (counter.LocalPosition.X, counter.Width));
        change();
        EndGlide();
        Arrange();
        glideScale = scaleBefore - Scale;
        foreach (var counter in Children)
            if (before.TryGetValue(counter, out var old))
                glideStarts[counter] = (old.X - counter.LocalPosition.X, old.Width - counter.Width);
        // A new counter appears slowly, because the others are still in its place.
        foreach (var counter in Children.Except(before.Keys))
        {
            counter.Opacity = 0;
            counter.FadeTo(1, GlideSeconds);
        }
        glideLeft = new(1);
        RequestLayout();
    }

    /// <summary>Puts all counters in their places at once.</summary>
    protected void EndGlide()
    {
        glideStarts.Clear();
        glideLeft = default;
        RequestLayout();
    }

    // Counters with longer texts are wider than others if there is not enough room for all.
    protected override Vector2 Measure(List<SceneObject> counters)
    {
        float gaps = Gap * (counters.Count - 1),
            icons = UICurrencyItem.MinWidth * counters.Count,
            texts = counters.Sum(TextWidthOf);
        Scale = TotalWidth / Math.Max(TotalWidth, gaps + icons + texts * MinTextShare);
        float room = TotalWidth / Scale - gaps,
            roomForTexts = room - icons;
        bool isRoomy = room >= UICurrencyItem.DefaultWidth * counters.Count;
        foreach (var counter in counters)
            counter.Width = isRoomy
                ? UICurrencyItem.DefaultWidth
                : Math.Min(UICurrencyItem.DefaultWidth, UICurrencyItem.MinWidth + roomForTexts * TextWidthOf(counter) / texts);
        return base.Measure(counters);
    }

    protected override void Place(List<SceneObject> counters, Vector2 room)
    {
        base.Place(counters, room);
        Scale += glideScale * glideLeft.Value;
        foreach (var counter in counters)
        {
            var start = glideStarts.GetValueOrDefault(counter);
            counter.X += start.X * glideLeft.Value;
            counter.Width += start.Width * glideLeft.Value;
        }
    }

    // Returns about how wide the text of a counter can be. Coins go into the millions, and times can include hours.
    static float TextWidthOf(SceneObject counter) =>
        ((UICurrencyItem)counter).Type switch
        {
            SoftCurrencyType.Coins or null => 150,
            SoftCurrencyType.Carrot => 80,
            _ => 60,
        };
}
