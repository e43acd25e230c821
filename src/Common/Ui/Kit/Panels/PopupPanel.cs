using SkiaSharp;

namespace Hopreel.Common.Ui.Kit.Panels;

/// <summary>
/// The panel of most windows: cream paper, with a title on a ribbon over its upper edge and a button to close it. Its children form a column, which
/// sets its height.
/// </summary>
public sealed class PopupPanel : Column
{
    /// <summary>The width available for the panel's content.</summary>
    public const float ContentWidth = 740;

    /// <summary>Name of the button that closes the panel. Other code recognises the button by this name.</summary>
    public const string CloseName = "Close";

    /// <summary>Vertical position of the panel when something tall stands behind it.</summary>
    const float LowY = -222;

    /// <summary>Vertical position of the ribbon when something tall stands behind the panel.</summary>
    const float HighRibbonY = 404;

    static readonly TextStyle text = Styles.Body with { Size = 44 };

    /// <param name="titleKey">Key of the title on the ribbon. If it is "", set the ribbon's text directly.</param>
    public PopupPanel(string titleKey = "")
    {
        Name = "Panel";
        Gap = 40;
        Padding = new(80, 128, 80, 84);
        // The frame always has the size of the column, and is behind the column's content.
        Add(
            Frame = new SceneObject("Frame")
            {
                Anchor = Anchor.Fill,
                Children =
                [
                    new Image("kit/panel-popup") { Anchor = Anchor.Fill, Touchable = true },
                    Ribbon = new Ribbon(titleKey) { Anchor = Anchor.Top, Y = -6 },
                    CloseButton = new Button("kit/button-close")
                    {
                        Name = CloseName,
                        Anchor = Anchor.TopRight,
                        Position = new(-26, -26),
                    },
                ],
            }
        );
    }

    /// <summary>Contains the panel's background, and everything that sits on the panel's edges.</summary>
    public SceneObject Frame { get; }

    public Ribbon Ribbon { get; }

    public Button CloseButton { get; }

    /// <summary>The area in which the panel hides everything behind it: the panel without its round edges. In canvas units, with y pointing down.</summary>
    public SKRect HiddenArea
    {
        get
        {
            const float edge = 60;
            var bounds = Bounds;
            bounds.Inflate(-edge, -edge);
            var (from, to) = (ToCanvas(new(bounds.Left, -bounds.Top)), ToCanvas(new(bounds.Right, -bounds.Bottom)));
            return new(from.X, -from.Y, to.X, -to.Y);
        }
    }

    /// <summary>Puts something tall, such as a tent, behind the panel's upper edge, and moves the panel down to make room for it.</summary>
    /// <param name="bottomY">How far the lower end of the scenery is above the panel's upper edge. Negative if it is below that edge.</param>
    public void PutBehind(SceneObject scenery, float bottomY)
    {
        (Y, Ribbon.Y) = (LowY, HighRibbonY);
        (scenery.Anchor, scenery.Pivot, scenery.Y) = (Anchor.Top, new(.5f, 0), bottomY);
        Frame.Insert(0, scenery);
    }

    /// <summary>Creates a text that is as wide as the content and breaks into lines.</summary>
    public static Caption Paragraph(string textKey = "") =>
        new(textKey, text)
        {
            Width = ContentWidth,
            Wrap = true,
            LineSpacing = 1.12f,
        };
}
