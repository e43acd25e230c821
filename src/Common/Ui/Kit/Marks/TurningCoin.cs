using SkiaSharp;

namespace Hopreel.Common.Ui.Kit.Marks;

/// <summary>A coin that can turn about its vertical axis. From the side it also shows its edge.</summary>
public sealed class TurningCoin : SceneObject
{
    /// <summary>Radius of the coin, as a share of the side of its picture.</summary>
    const float Radius = .405f;

    /// <summary>Thickness of the coin, as a share of the side of its picture.</summary>
    const float Thickness = .13f;

    /// <summary>Stroke width of the coin's outline, as a share of the side of its picture. Only the outer half of the stroke is visible.</summary>
    const float Outline = .045f;

    static readonly SKColor edge = new(0xd0, 0x74, 0x08);

    /// <summary>The coin's rotation about its vertical axis, in radians. At 0 the coin faces the player.</summary>
    public float Angle { get; set; }

    public static void Draw(Painter painter, float size, float angle)
    {
        var canvas = painter.Canvas;
        var (sin, cos) = MathF.SinCos(angle);
        float face = MathF.Abs(cos),
            thickness = Thickness * size * MathF.Abs(sin),
            radius = Radius * size;
        var side = SKRect.Create(-radius * face - thickness / 2, -radius, 2 * radius * face + thickness, 2 * radius);
        canvas.DrawRoundRect(side, radius * face + thickness / 4, radius, painter.FillAndStroke(Styles.Brown, Outline * size));
        canvas.DrawRoundRect(side, radius * face + thickness / 4, radius, painter.Fill(edge));
        canvas.Save();
        canvas.Translate(MathF.CopySign(thickness / 2, sin * cos), 0);
        canvas.Scale(face, 1);
        App.Art.Get("icons/coins").Draw(painter, SKRect.Create(-size / 2, -size / 2, size, size), SKColors.White);
        canvas.Restore();
    }

    protected override void Draw(Painter painter) => Draw(painter, Size.X, Angle);
}
