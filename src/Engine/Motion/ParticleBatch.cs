using SkiaSharp;

namespace Hopreel.Engine.Motion;

/// <summary>Draws many copies of one image in a single call, which is several times as fast as one call for each.</summary>
sealed class ParticleBatch : IDisposable
{
    readonly SKPaint paint = new() { IsAntialias = true };

    // One set of arrays for each capacity (8, 16, 32...), because DrawAtlas always draws whole arrays. The sets are reused, which avoids allocations.
    readonly (SKRect[] Parts, SKRotationScaleMatrix[] Places, SKColor[] Colours)[] sizes = new (SKRect[], SKRotationScaleMatrix[], SKColor[])[20];
    SKImage image = null!;
    int size,
        count;

    public void Begin(SKImage drawn)
    {
        (image, size, count) = (drawn, 0, 0);
        Prepare();
    }

    /// <param name="place">Centre of the copy; y points up.</param>
    /// <param name="side">Length of the copy's longer side.</param>
    public void Add(Vector2 place, float side, float degrees, SKColor colour)
    {
        if (colour.Alpha == 0 || side <= 0)
            return;
        if (count == sizes[size].Parts.Length)
            Grow();
        var (parts, places, colours) = sizes[size];
        parts[count] = SKRect.Create(image.Width, image.Height);
        places[count] = SKRotationScaleMatrix.CreateDegrees(
            side / Math.Max(image.Width, image.Height),
            -degrees,
            place.X,
            -place.Y,
            image.Width / 2f,
            image.Height / 2f
        );
        colours[count++] = colour;
    }

    public void Draw(SKCanvas canvas, bool glow)
    {
        if (count == 0)
            return;
        var (parts, places, colours) = sizes[size];
        Array.Clear(places, count, places.Length - count);
        Array.Clear(colours, count, colours.Length - count);
        paint.BlendMode = glow ? SKBlendMode.Plus : SKBlendMode.SrcOver;
        canvas.DrawAtlas(image, parts, places, colours, SKBlendMode.Modulate, new SKSamplingOptions(SKFilterMode.Linear), paint);
    }

    public void Dispose() => paint.Dispose();

    void Grow()
    {
        var full = sizes[size++];
        Prepare();
        full.Parts.CopyTo(sizes[size].Parts, 0);
        full.Places.CopyTo(sizes[size].Places, 0);
        full.Colours.CopyTo(sizes[size].Colours, 0);
    }

    void Prepare()
    {
        if (sizes[size].Parts != null)
            return;
        int room = 8 << size;
        sizes[size] = (new SKRect[room], new SKRotationScaleMatrix[room], new SKColor[room]);
    }
}
