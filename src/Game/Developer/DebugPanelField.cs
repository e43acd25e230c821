namespace Hopreel.Game.Developer;

/// <summary>A line of the debug panel: a name with its value, or a log message. A click copies the value or message with its stack trace.</summary>
public sealed class DebugPanelField : Button, IView<DebugPanel.Field>
{
    public const float LineWidth = 920;

    static readonly TextStyle style = Styles.Number with { Size = 26, Outline = 0 };

    readonly Label text = new("", style)
    {
        Width = LineWidth - 20,
        Wrap = true,
        Align = Anchor.Left,
    };
    DebugPanel.Field? field;

    public DebugPanelField()
    {
        (Width, Height) = (LineWidth, 40);
        Add(text);
        Clicked += () => App.Clipboard.Text = $"{field!.value}\n{field.trace}";
    }

    public void Show(DebugPanel.Field data)
    {
        field = data;
        Name = data.name;
        text.Tint = DebugPanelViewport.GetColorbyCategory(data.category);
        if (data.category is DebugPanel.Error or DebugPanel.Warning)
            text.Text = data.value;
        else
            text.Rich = $"<b>{data.name}</b>  {data.value}";
        Height = text.PreferredSize.Y + 8;
    }
}
