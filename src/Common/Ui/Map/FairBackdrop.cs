using Hopreel.Common.Ui.Map.Travel;
using SkiaSharp;

namespace Hopreel.Common.Ui.Map;

/// <summary>
/// The background of the slot machine and of the acts: a stage with a wooden floor, and behind it the fair where the player is. Nothing in it moves.
/// </summary>
public sealed class FairBackdrop : Image
{
    /// <summary>Y position of the line where the floor begins.</summary>
    const float FloorY = -410;

    /// <summary>Thickness of the line where the floor begins.</summary>
    const float FloorLine = 12;

    /// <summary>Distance of the two lamps at the front of the fair from the middle of the stage.</summary>
    const float LampX = 516;

    /// <summary>How much higher the fair is than on the map. Its landmarks, such as the lighthouse, can then be seen above the slot machine.</summary>
    const float Rise = 270;

    /// <summary>
    /// Pictures that sway more than this on the map are left out, because they are too near, such as the great tent, or hang on it, such as the pennants.
    /// </summary>
    const float MaxDrift = .45f;

    /// <summary>Narrower pictures, such as a kite, are left out, because they would distract from the counters in front of them.</summary>
    const float MinWidth = 170;

    /// <summary>The transparent colour that darkens the fair, so that the slot machine stands out.</summary>
    static readonly SKColor veil = Styles.Night.WithAlpha(0x50);

    /// <summary>The fair's pictures, from back to front. Empty at the first fair, because the picture of the stage already shows that one.</summary>
    PlacedPicture[] scenery = [];

    public FairBackdrop()
        : base("machine/backdrop")
    {
        // In wide windows the stage is enlarged. The line where the floor begins stays in place, so that there is still only sky behind the counters.
        (Pivot, Y) = (new(.5f, .329f), FloorY);
        AddComponent(new FillsWindow());
        Add(CreateLamp(-LampX), CreateLamp(LampX));
    }

    protected override void OnEnable()
    {
        var fair = AreaController.GetCurrentAreaData();
        scenery = fair == AreaSettings.Current.Fairs[0] ? [] : [.. fair.Layers.Where(IsVisible).SelectMany(WithOrnaments)];
    }

    protected override void Draw(Painter painter)
    {
        // The whole counts as a single picture, because its parts leave no gap. So it is not drawn again while the window fades.
        if (scenery.Length > 0)
            painter.DrawCached(this, scenery.GetHashCode(), static (backdrop, painter) => backdrop.DrawFairAndFloor(painter), SKBlendMode.SrcOver);
        else
            base.Draw(painter);
    }

    Image CreateLamp(float x) =>
        new("world/lamp-glow")
        {
            Anchor = new(Pivot, Pivot),
            X = x,
            Width = 140,
            Height = 140,
        };

    static bool IsVisible(PlacedPicture layer) =>
        layer.name.EndsWith("/ground") || !layer.rig && layer.drift <= MaxDrift && App.Art.Get(layer.name).Width >= MinWidth;

    // Returns a picture and, in front of it, the season's ornaments for it, such as snow on the ground.
    static IEnumerable<PlacedPicture> WithOrnaments(PlacedPicture layer) =>
        (MapDressing.Current?.pictures ?? [])
            .Where(ornament => !ornament.rig && ornament.IsFor(layer.name))
            .Select(ornament => new PlacedPicture
            {
                name = ornament.name,
                x = layer.x + layer.scale * ornament.x,
                y = layer.y + layer.scale * ornament.y,
                scale = layer.scale * ornament.scale,
            })
            .Prepend(layer);

    void DrawFairAndFloor(Painter painter)
    {
        var canvas = painter.Canvas;
        canvas.Save();
        // The fair's pictures are wide enough for all windows, so they are not enlarged with the stage.
        canvas.Scale(1 / Scale);
        canvas.Translate(0, FloorY - Rise);
        foreach (var layer in scenery)
        {
            var picture = App.Art.Get(layer.name);
            float width = picture.Width * layer.scale,
                height = picture.Height * layer.scale;
            picture.Draw(painter, SKRect.Create(layer.x - width / 2, -layer.y - height / 2, width, height), SKColors.White);
        }
        canvas.DrawPaint(painter.Fill(veil));
        canvas.Restore();
        canvas.Save();
        canvas.ClipRect(Bounds with { Top = -FloorLine / 2 });
        Picture!.Draw(painter, Bounds, SKColors.White);
        canvas.Restore();
    }
}
