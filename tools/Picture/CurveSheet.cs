/*
 * Draws one labelled graph for each public static field of Ease, in a grid of five columns. The
 * constructor finds the fields by reflection, so a field added to Ease shows up with no change
 * here, but its value must be an Ease or the cast throws. Each EaseGraph samples its function anew
 * whenever it is drawn.
 */
using System.Reflection;
using SkiaSharp;

namespace Hopreel.Picture;

/// <summary>The curves of all easing functions, to choose one by eye.</summary>
sealed class CurveSheet : SceneObject
{
    public CurveSheet()
    {
        Anchor = Anchor.Fill;
        Add(new ScreenOverlay { Colour = Styles.Night });
        Add(
            new Grid(columns: 5)
            {
                Gaps = new(26, 62),
                Children =
                [
                    .. from field in typeof(Ease).GetFields(BindingFlags.Public | BindingFlags.Static)
                    select new EaseGraph((Ease)field.GetValue(null)!) { Children = [new Label(field.Name, Styles.Tag) { Anchor = Anchor.Bottom, Y = -24 }] },
                ],
            }
        );
    }

    sealed class EaseGraph : SceneObject
    {
        const float Side = 170;

        /// <summary>Space above and below the curve, as a share of its height, for easing functions that overshoot.</summary>
        const float Room = .4f;

        readonly Ease ease;

        public EaseGraph(Ease ease) => (this.ease, Width, Height) = (ease, Side, Side);

        protected override void Draw(Painter painter)
        {
            const int steps = 80;
            var bounds = Bounds;
            painter.Canvas.DrawRoundRect(bounds, 12, 12, painter.Fill(Styles.Brown));
            var paint = painter.Fill(Styles.Cream);
            (paint.Style, paint.StrokeWidth) = (SKPaintStyle.Stroke, 6);
            using var path = new SKPathBuilder();
            for (int i = 0; i <= steps; i++)
            {
                // Maps values from -0.4 to 1.4 onto the full height: 0 becomes 0.4 / 1.8 = 0.22
                // and 1 becomes 1.4 / 1.8 = 0.78. The cast to float keeps i / steps from being an
                // integer division.
                float time = i / (float)steps,
                    height = (ease.At(time) + Room) / (1 + 2 * Room);
                // Subtracts the height because y grows downwards on a Skia canvas.
                var point = new SKPoint(bounds.Left + time * Side, bounds.Bottom - height * Side);
                if (i == 0)
                    path.MoveTo(point);
                else
                    path.LineTo(point);
            }
            using var curve = path.Detach();
            painter.Canvas.DrawPath(curve, paint);
        }
    }
}
