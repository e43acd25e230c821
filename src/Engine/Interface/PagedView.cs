namespace Hopreel.Engine.Interface;

/// <summary>Shows one child at a time, as a page. A swipe turns to the next or the previous page. Inactive children do not count as pages.</summary>
public class PagedView : SceneObject, ILayout, IDraggable
{
    // A slow swipe turns the page if it is longer than this share of the view's width.
    const float MinSwipe = .1f;

    // A swipe that is faster than this turns the page, however short it is. In pages per second.
    const float MinFlickSpeed = .8f;

    /// <summary>
    /// Taps are ignored while the new page is still further from its place than this share of the view's width, because the player probably aimed
    /// at the previous page.
    /// </summary>
    const float MaxTapDistance = .1f;

    Spring place;
    float pull,
        last,
        shownFor;
    int page;
    bool isDragged;

    public PagedView()
    {
        Touchable = true;
        ClipRadius = 0;
        CullsChildren = true;
    }

    public event Action<int>? PageChanged;

    /// <summary>
    /// Seconds after which the view turns to the next page by itself, and from the last page to the first; 0 for never. A finger on the view
    /// restarts the time.
    /// </summary>
    public float AutoTurnSeconds { get; set; }

    public int PageCount
    {
        get
        {
            int count = 0;
            for (int i = 0; i < Children.Count; i++)
                if (Children[i].Active)
                    count++;
            return count;
        }
    }

    /// <summary>Index of the current page. Setting it turns to that page smoothly; an index without a page is ignored.</summary>
    public int Page
    {
        get => page;
        set
        {
            if (value >= 0 && value < PageCount)
                TurnTo(value);
        }
    }

    /// <summary>The position shown while pages turn: 1.5 is half-way from the second page to the third.</summary>
    public float PagePosition
    {
        get => place.Value;
        private set
        {
            place.Value = value;
            Arrange();
        }
    }

    public override void RequestLayout() => App.RequestLayout(this);

    public void Arrange()
    {
        float width = Size.X;
        int index = 0;
        for (int i = 0; i < Children.Count; i++)
            if (Children[i].Active)
            {
                Children[i].X = (index++ - place.Value) * width;
                Children[i].Interactable = MathF.Abs(place.Value - page) < MaxTapDistance;
            }
    }

    bool IDraggable.WantsDrag(Touch touch) => MathF.Abs(touch.Position.X - touch.Start.X) > MathF.Abs(touch.Position.Y - touch.Start.Y);

    void IDraggable.DragStart(Touch touch)
    {
        isDragged = true;
        pull = last = place.Value;
        ((IDraggable)this).Drag(touch);
    }

    void IDraggable.Drag(Touch touch)
    {
        pull -= touch.Delta.X / Math.Max(Size.X, 1);
        float nearest = Math.Clamp(pull, 0, Math.Max(0, PageCount - 1));
        // The pages can be pulled a little beyond the first and the last one.
        PagePosition = nearest + (pull - nearest) * .35f;
    }

    void IDraggable.DragEnd(Touch touch)
    {
        isDragged = false;
        if (place.Value != last)
            MeasureSpeed();
        float way = place.Value - page;
        // A flick turns to the next page in its direction. That is the current page if the finger first went the other way.
        if (place.Velocity > MinFlickSpeed)
            Page = (int)MathF.Floor(place.Value) + 1;
        else if (place.Velocity < -MinFlickSpeed)
            Page = (int)MathF.Ceiling(place.Value) - 1;
        else if (way > MinSwipe)
            Page++;
        else if (way < -MinSwipe)
            Page--;
    }

    protected override void OnDisable() => isDragged = false;

    protected override void OnUpdate()
    {
        if (page >= PageCount)
            TurnTo(Math.Max(0, PageCount - 1));
        if (isDragged)
            MeasureSpeed();
        else if (place.Step(page, .5f, .1f, App.Clock.RealDelta))
            Arrange();
        else if (AutoTurnSeconds > 0)
            AutoTurn();
    }

    // Called once a frame, not for each movement, because a fast mouse reports many small movements in a frame.
    void MeasureSpeed()
    {
        place.Velocity += ((place.Value - last) / App.Clock.RealDelta - place.Velocity) * .4f;
        last = place.Value;
    }

    void AutoTurn()
    {
        shownFor = App.Touches.HasTouchOn(this) ? 0 : shownFor + App.Clock.RealDelta;
        if (shownFor >= AutoTurnSeconds && PageCount > 1)
            Page = (page + 1) % PageCount;
    }

    void TurnTo(int next)
    {
        if (next == page)
            return;
        (page, shownFor) = (next, 0);
        Arrange();
        PageChanged.Raise(page);
    }
}
