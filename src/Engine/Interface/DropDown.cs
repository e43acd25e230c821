namespace Hopreel.Engine.Interface;

/// <summary>Shows the selected entry of a list. A tap opens the whole list, which can be scrolled.</summary>
public class DropDown : Button
{
    const float ScreenMargin = 40,
        RowHeight = 84,
        MaxListHeight = 700;

    readonly Picture listPicture;
    readonly float margin;
    readonly Label chosen;
    IReadOnlyList<string> options = [];
    int selected = -1;
    Image? list;

    /// <param name="picture">The button's picture, behind the selected entry.</param>
    /// <param name="listPicture">The picture behind the open list.</param>
    /// <param name="arrowWidth">Space that the selected entry leaves free on the right, for an arrow.</param>
    public DropDown(string picture, string listPicture, TextStyle style, float margin = 30, float arrowWidth = 0)
        : base(picture)
    {
        (this.listPicture, this.margin) = (App.Art.Get(listPicture), margin);
        chosen = new Label("", style)
        {
            Anchor = Anchor.Fill,
            X = -arrowWidth / 2,
            Width = -2 * margin - arrowWidth,
            Align = Anchor.Left,
        };
        Add(chosen);
    }

    /// <summary>Raised when another entry is selected, whether by the player or by code.</summary>
    public event Action<int>? Changed;

    public IReadOnlyList<string> Options
    {
        get => options;
        set
        {
            options = value;
            Close();
            if (selected >= options.Count)
                Selected = -1;
            chosen.Text = selected < 0 ? "" : options[selected];
        }
    }

    /// <summary>Index of the selected entry; -1 for none.</summary>
    public int Selected
    {
        get => selected;
        set
        {
            value = value < options.Count ? Math.Max(value, -1) : -1;
            chosen.Text = value < 0 ? "" : options[value];
            if (value == selected)
                return;
            selected = value;
            Changed.Raise(selected);
        }
    }

    /// <summary>The picture behind the selected entry in the open list.</summary>
    public Picture? SelectedRowPicture { get; init; }

    public bool IsOpen => list.Exists();

    public void Close()
    {
        App.Keyboard.BackPressed -= Close;
        App.Touches.Began -= CloseAtTouchOutside;
        list.OrNull()?.Destroy();
    }

    protected override void OnClick()
    {
        if (IsOpen)
        {
            Close();
            return;
        }
        float height = Math.Min(MaxListHeight, options.Count * RowHeight + margin);
        var rows = new Column { Anchor = Anchor.TopWide, Stretch = true };
        for (int i = 0; i < options.Count; i++)
            rows.Add(CreateRow(i));
        var scroll = new ScrollView
        {
            Anchor = Anchor.Fill,
            Height = -margin,
            Width = -margin / 2,
            Content = rows,
        };

        list = App.Root.Add(
            new Image(listPicture)
            {
                Name = "List",
                Width = Width,
                Height = height,
                Position = PlaceFor(height),
                Touchable = true,
                Children = [scroll],
            }
        );
        App.Keyboard.BackPressed += Close;
        App.Touches.Began += CloseAtTouchOutside;
        if (selected >= 0)
            scroll.ScrollTo(rows.Children[selected]);
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        Close();
    }

    // The touch also reaches what it hits, such as another button. A touch of this button closes the list as a click.
    void CloseAtTouchOutside(Touch touch)
    {
        if (!list!.Contains(touch.Position) && !Contains(touch.Position))
            Close();
    }

    Button CreateRow(int index)
    {
        var label = new Label(options[index], chosen.Style)
        {
            Anchor = Anchor.Fill,
            Width = -2 * margin,
            Align = Anchor.Left,
        };
        var row = new Button
        {
            Name = options[index],
            Height = RowHeight,
            Picture = index == selected ? SelectedRowPicture : null,
            Children = [label],
        };
        row.Clicked += () =>
        {
            Close();
            Selected = index;
        };
        return row;
    }

    // Returns the place of the open list: below the button, or above it if the list does not fit below and there is more space above.
    Vector2 PlaceFor(float height)
    {
        var bounds = Bounds;
        Vector2 top = ToCanvas(new(bounds.MidX, -bounds.Top)),
            bottom = ToCanvas(new(bounds.MidX, -bounds.Bottom));
        const float end = Screen.CanvasHeight / 2 - ScreenMargin;
        return bottom.Y - height >= -end || bottom.Y + end > end - top.Y
            ? new(bottom.X, Math.Max(bottom.Y - height / 2, height / 2 - end))
            : new(top.X, Math.Min(top.Y + height / 2, end - height / 2));
    }
}
