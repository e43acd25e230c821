/*
 * Compares what the engine draws from cached pixels with what it draws afresh, and checks that the
 * cache neither stays blurred nor keeps dead objects in memory. Open starts a host whose content
 * and cache lie in the test's own folder, by default with the objects of AddObjects. The
 * comparison lets one host rest, makes the same change in it and in a new one, and compares their
 * screenshots byte by byte. The other two tests watch a single host over many frames.
 */
using System.Runtime.CompilerServices;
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
            { "is disabled", (image, _) => image.Parent!.Interactable = false },
            { "is cut off", (image, _) => image.Parent!.ClipRadius = 100 },
            { "is covered", (image, _) => image.Parent!.Add(new Image("test") { Tint = SKColors.Blue }) },
        };

    /// <summary>
    /// The first argument only names the case. The change itself gets the objects that Change finds
    /// by their names.
    /// </summary>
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
        // Gives the objects the rest after which they are drawn from cached pixels. Without these
        // frames both hosts would draw afresh and the test would compare nothing.
        for (int i = 0; i < 3; i++)
            Draw(cached).Dispose();
        Change(cached);
        using var fresh = Open();
        Change(fresh);
        using var expected = Draw(fresh);
        // More than one frame is compared, because the changed objects may come to rest and be
        // cached anew after the first.
        for (int i = 0; i < 3; i++)
        {
            using var copied = Draw(cached);
            // The largest difference of any channel in any pixel decides: 128 against 140 gives 12
            // and passes, 128 against 145 gives 17 and fails.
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

    [Fact]
    public void A_cached_object_gets_sharper_as_soon_as_its_picture_is_drawn_for_a_larger_window()
    {
        Directory.CreateDirectory(Path.Combine(folder, "art"));
        File.WriteAllText(
            Path.Combine(folder, "art", "test.svg"),
            """<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100"><rect x="50" width="50" height="100" fill="#ffffff"/></svg>"""
        );
        using var host = Open(() => App.Root.Add(new Backdrop()), drawsInBackground: true);
        // At this size the backdrop, 1000 units wide of 1080, takes up only 50 pixels. Pixels
        // cached now would have to be enlarged twenty times for the larger screenshots below.
        host.TakeScreenshot(54, 96).Dispose();
        Assert.True(SpinWait.SpinUntil(IsSharp, 60_000));

        bool IsSharp()
        {
            // Each try draws another frame at the large size, so the sharper picture is seen once
            // the background work has delivered it.
            using var picture = SKBitmap.FromImage(host.TakeScreenshot(1080, 1920));
            // The white half begins at x = 540, the middle of the 80 pixels looked at. A sharp
            // edge leaves at most 3 of them in between dark and white, a blurred one more.
            return Enumerable.Range(500, 80).Count(x => picture.GetPixel(x, 960).Red is > 20 and < 235) <= 3;
        }
    }

    [Fact]
    public void An_object_that_is_gone_does_not_stay_in_memory()
    {
        using var host = new Host();
        var label = ShowAndDestroyLabel(host);
        // The host stays open, so a cache that held on to the label would still do so when the
        // garbage is collected. These frames give it time to let go.
        for (int i = 0; i < 120; i++)
            host.TakeScreenshot(90, 160).Dispose();
        GC.Collect();
        Assert.False(label.IsAlive);
    }

    // A method of its own, because a local variable could keep the label in memory.
    [MethodImpl(MethodImplOptions.NoInlining)]
    static WeakReference ShowAndDestroyLabel(Host host)
    {
        var label = App.Root.Add(new Label("WORD"));
        // The label has to be drawn before it is destroyed, or no cache would ever have known it.
        host.Step().TakeScreenshot(90, 160).Dispose();
        label.Destroy();
        host.Step();
        return new(label);
    }

    /// <summary>
    /// Without drawing in the background a screenshot can be compared at once. A test that turns it
    /// on has to wait for the result.
    /// </summary>
    Host Open(Action? start = null, bool drawsInBackground = false) =>
        new(start ?? AddObjects, settings: usual =>
            usual with
            {
                DrawsInBackground = drawsInBackground,
                ContentFolder = folder,
                CacheFolder = Path.Combine(folder, "cache"),
            }
        );

    /// <summary>
    /// The fractions in the positions put edges between whole pixels, where copied pixels differ
    /// most easily from drawn ones. The button is the parent that some of the changes disable, clip
    /// or add to.
    /// </summary>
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
        App.Root.Add(new Button { Width = 700, Height = 700 }).Add(background, picture, label);
    }

    /// <summary>
    /// The bitmap holds the pixels itself, so the screenshot can be disposed of here. The caller
    /// disposes of the bitmap.
    /// </summary>
    static SKBitmap Draw(Host host)
    {
        using var picture = host.TakeScreenshot(Side, Side);
        return SKBitmap.FromImage(picture);
    }

    /// <summary>
    /// Draws through the cache by its own call, centred on its position, so that the edge of the
    /// white half runs through the middle of the window.
    /// </summary>
    sealed class Backdrop : SceneObject
    {
        protected override void Draw(Painter painter) =>
            painter.DrawCached(this, 0, static (_, painter) => App.Art.Get("test").Draw(painter, new(-500, -500, 500, 500), SKColors.White));
    }
}
