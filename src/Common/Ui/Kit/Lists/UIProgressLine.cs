using SkiaSharp;

namespace Hopreel.Common.Ui.Kit.Lists;

/// <summary>Numbered steps along a curve. Completed steps are ticked, and the current one is larger.</summary>
/// <param name="path">Control points of a Bézier curve, measured from the middle of this object. The last step stands at the end of the curve.</param>
public sealed class UIProgressLine(params Vector2[] path) : SceneObject
{
    const float EdgeWidth = 40,
        GrooveWidth = 26,
        FillWidth = 16,
        CurrentScale = 1.25f;
    const int Smoothness = 32;

    static readonly SKColor groove = new(0x7a, 0x45, 0x2c),
        gold = new(0xff, 0xc5, 0x2e);

    /// <summary>The colour of the completed part.</summary>
    public SKColor Colour { get; set; } = gold;

    /// <summary>The completed part of the path, 0 to 1.</summary>
    public float Reached { get; set; }

    /// <param name="maxValue">How many steps there are.</param>
    /// <param name="needValue">How many steps are done.</param>
    public void SetData(int maxValue, int needValue)
    {
        Reached = ShareOf(needValue, maxValue);
        if (Children.Count != maxValue)
            Build(maxValue);
        for (int i = 0; i < maxValue; i++)
        {
            ((UIStateElement)Children[i]).SetState(
                i < needValue ? 2
                : i == needValue ? 1
                : 0
            );
            Children[i].Scale = i == needValue ? CurrentScale : 1;
        }
    }

    protected override void Draw(Painter painter)
    {
        DrawLine(painter, 1, EdgeWidth, Styles.Brown);
        DrawLine(painter, 1, GrooveWidth, groove);
        DrawLine(painter, Reached, FillWidth, Colour);
    }

    /// <summary>How far along the path a step stands, 0 to 1.</summary>
    public static float ShareOf(int step, int steps) => steps < 2 ? 1 : Math.Clamp(step / (steps - 1f), 0, 1);

    static Image Step(string picture, int number) => new(picture) { Children = [new Label($"{number}", Styles.SmallButton) { Y = 3 }] };

    void Build(int steps)
    {
        DestroyChildren();
        for (int i = 0; i < steps; i++)
            Add(
                new UIStateElement
                {
                    LocalPosition = Bezier.PointAt(ShareOf(i, steps), path),
                    Children = [Step("kit/step-ahead", i + 1), Step("kit/step-now", i + 1), new Image("kit/step-done")],
                }
            );
    }

    void DrawLine(Painter painter, float part, float width, SKColor colour)
    {
        using var line = new SKPathBuilder();
        for (int i = 0; i <= Smoothness; i++)
        {
            var point = Bezier.PointAt(part * i / Smoothness, path);
            if (i == 0)
                line.MoveTo(point.X, -point.Y);
            else
                line.LineTo(point.X, -point.Y);
        }
        using var outline = line.Detach();
        var paint = painter.Fill(colour);
        (paint.Style, paint.StrokeWidth, paint.StrokeCap, paint.StrokeJoin) = (SKPaintStyle.Stroke, width, SKStrokeCap.Round, SKStrokeJoin.Round);
        painter.Canvas.DrawPath(outline, paint);
    }
}
