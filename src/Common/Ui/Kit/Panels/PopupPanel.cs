using SkiaSharp;

namespace Hopreel.Common.Ui.Kit.Panels;

/// <summary>
/// A sheet of cream paper with a ribbon over its upper edge and a button that closes it. What it is given stands in a
/// column, and it is as high as that needs.
/// </summary>
public sealed class PopupPanel : Column
{
    /// <summary>What fits between its edges.</summary>
    public const float ContentWidth = 740;

    /// <summary>What the closing button is called, and known by.</summary>
    public const string CloseName = "Close";

    /// <summary>Where it and its ribbon are when something high stands behind it.</summary>
    const float LowY = -222, HighRibbonY = 404;

    static readonly TextStyle text = Styles.Body with { Size = 44 };

    /// <param name="titleKey">Without one, the ribbon's words are set by hand.</param>
    public PopupPanel(string titleKey = "")
    {
        Name = "Panel";
        Gap = 40;
        Padding = new(80, 128, 80, 84);
        // The frame stretches with the column and lies behind what stands in it.
        Add(Frame = new SceneObject("Frame")
        {
            Anchor = Anchor.Fill,
            Children =
            [
                new Image("kit/panel-popup") { Anchor = Anchor.Fill, Touchable = true },
                Ribbon = new Ribbon(titleKey) { Anchor = Anchor.Top, Y = -6 },
                CloseButton = new Button("kit/button-close") { Name = CloseName, Anchor = Anchor.TopRight, Position = new(-26, -26) },
            ],
        });
    }

    /// <summary>What sits on its edges.</summary>
    public SceneObject Frame { get; }

    public Ribbon Ribbon { get; }

    public Button CloseButton { get; }

    /// <summary>Where nothing shows through it, as the canvas is drawn: all but its round edges.</summary>
    public SKRect Hides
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

    /// <summary>Lets something rise behind its upper edge, and makes room for it.</summary>
    /// <param name="foot">How far above that edge it begins.</param>
    public void StandBefore(SceneObject scenery, float foot)
    {
        (Y, Ribbon.Y) = (LowY, HighRibbonY);
        (scenery.Anchor, scenery.Pivot, scenery.Y) = (Anchor.Top, new(.5f, 0), foot);
        Frame.Insert(0, scenery);
    }

    /// <summary>A text that breaks into lines between the edges.</summary>
    public static Caption Paragraph(string textKey = "") => new(textKey, text) { Width = ContentWidth, Wrap = true, LineSpacing = 1.12f };
}
