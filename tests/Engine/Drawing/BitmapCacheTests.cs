using SkiaSharp;

namespace Hopreel.Tests.Engine.Drawing;

public sealed class BitmapCacheTests : FolderTest
{
    const int Side = 200;

    /// <summary>
    /// Largest difference allowed in a colour channel, 0 to 255. Edges may differ: some methods of the drawing library round to sixteenths
    /// of a pixel, others more finely.
    /// </summary>
    const int Tolerance = 16;

    /// <summary>Changes to a picture and a label after both have rested long enough to be drawn from cached pixels.</summary>
    public static TheoryData<string, Action<Image, Label>> Changes =>
        new()
        {
            { "nothing", (_, _) => { } },
            { "moves", (image, label) => image.X = label.X = 130.3f },
            { "turns", (image, label) => image.Rotation = label.Rotation = 30 },
            { "grows", (image, label) => (image.Width, label.Scale) = (300, 1.5f) },
            { "fades", (image, label) => image.Opacity = label.Opacity = .4f },
            { "is tinted", (image, label) => image.Tint = label.Tint = SKColors.Lime },
            { "glows", (image, _) => image.Glow = true },
            { "is filled in part", (image, _) => (image.Fill, image.FillAmount) = (Fill.ToTop, .3f) },
            { "says something else", (_, label) => label.Text = "HI" },
            { "arrives", (_, label) => label.RevealedShare = .5f },
            { "is cut off", (image, _) => image.Parent!.ClipRadius = 100 },
            { "is covered", (image, _) => image.Parent!.Add(new Image("test") { Tint = SKColors.Blue }) },
        };

    [Theory]
    [MemberData(nameof(Changes))]
    public void Objects_drawn_from_cached_pixels_look_like_freshly_drawn_ones(string _, Action<Image, Label> change)
    {
        Directory.CreateDirectory(Path.Combine(folder, "art"));
        File.WriteAllText(
            Path.Combine(folder, "art", "test.svg"),
            """<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 50 50"><circle cx="25" cy="25" r="24" fill="#ff8000" fill-opacity=".8"/></svg>"""
        );
        using var cached = Open();
        for (int i = 0; i < 3; i++)
            Draw(cached).Dispose();
        Change(cached);
        using var fresh = Open();
        Change(fresh);
        using var expected = Draw(fresh);
        for (int i = 0; i < 3; i++)
        {
            using var copied = Draw(cached);
            int largest = copied.Bytes.Zip(expected.Bytes, (one, other) => Math.Abs(one - other)).Max();
            Assert.InRange(largest, 0, Tolerance);
        }

        void Change(Host host)
        {
            host.Step();
            change(host.Find<Image>("Picture"), host.Find<Label>("Words"));
            host.Step();
        }
    }

    Host Open() => new(AddObjects, settings: usual => usual with { ContentFolder = folder, CacheFolder = Path.Combine(folder, "cache") });

    static void AddObjects()
    {
        var background = new Image("test")
        {
            Width = 900,
            Height = 900,
            Tint = SKColors.Teal,
        };
        var picture = new Image("test")
        {
            Name = "Picture",
            Width = 420,
            Height = 410,
            X = 11.3f,
        };
        var label = new Label("WORD", new() { Size = 90, Outline = 8 }) { Name = "Words", Y = 33.7f };
        App.Root.Add(new SceneObject { Width = 700, Height = 700 }).Add(background, picture, label);
    }

    static SKBitmap Draw(Host host)
    {
        using var picture = host.TakeScreenshot(Side, Side);
        return SKBitmap.FromImage(picture);
    }
}
