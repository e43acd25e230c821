/*
 * Checks how an SVG file becomes pixels on the screen: what happens to broken files, when images
 * are cached, reused or redrawn, and how they are stretched and shrunk. Write stores the SVG file
 * under the name that the image of Open asks for, and Middle reads the colour that the image
 * shows. Hosts opened one after the other in a test share its folder, so a later one finds the
 * cache files of an earlier one. Tests that draw in the background wait for files to appear in the
 * cache instead of looking at pixels.
 */
using SkiaSharp;

namespace Hopreel.Tests.Engine.Drawing;

public sealed class PictureTests : FolderTest
{
    /// <summary>
    /// Tests get other colours by replacing the text #ff0000, so it has to occur here in just this
    /// form.
    /// </summary>
    const string RedSquare = """<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 10 10"><rect width="10" height="10" fill="#ff0000"/></svg>""";

    /// <summary>
    /// For null no file is written at all. The side of 9000 is above the 8192 that the message
    /// names, and a single number is too few for data-slice, which takes four.
    /// </summary>
    [Theory]
    [InlineData(null, "Could not find")]
    [InlineData("", "Root element")]
    [InlineData("<svg viewBox=\"0 0 10 10\"><rect", "")]
    [InlineData("<svg width=\"10\" height=\"10\"/>", "viewBox")]
    [InlineData("<svg viewBox=\"0 0 9000 10\"/>", "8192")]
    [InlineData("<svg viewBox=\"0 0 10 10\" data-slice=\"3\"/>", "data-slice")]
    public void A_missing_or_broken_picture_is_logged_once_and_shown_as_a_placeholder(string? svg, string reason)
    {
        if (svg != null)
            Write(svg);
        using var host = Open();
        // Three frames show the placeholder, yet only one error may have been logged after them.
        for (int i = 0; i < 3; i++)
        {
            Assert.NotEqual(SKColors.Black, Middle(host));
            host.Step();
        }
        var error = Assert.Single(host.Errors);
        Assert.Contains("\"test\"", error);
        Assert.Contains(reason, error);
    }

    [Fact]
    public void Cached_images_are_reused_by_later_runs_unless_damaged_or_their_SVG_file_has_changed()
    {
        Write(RedSquare);
        using (var host = Open())
            Assert.Equal(SKColors.Red, Middle(host));
        string cached = Assert.Single(Directory.GetFiles(Path.Combine(folder, "cache", "pictures")));

        // The cached file is plain pixels of four bytes. Setting the second and fourth of each
        // makes them opaque green, a colour that the SVG file does not contain: whoever shows it
        // has read the cache.
        var green = new byte[new FileInfo(cached).Length];
        for (int i = 0; i < green.Length; i += 4)
            (green[i + 1], green[i + 3]) = (255, 255);
        File.WriteAllBytes(cached, green);
        using (var host = Open())
            Assert.Equal(SKColors.Lime, Middle(host));

        // The cached file is damaged: cut short, or of full length but all zeroes, as a power loss may leave it.
        foreach (var damaged in new[] { green[..20], new byte[green.Length] })
        {
            File.WriteAllBytes(cached, damaged);
            using var host = Open();
            Assert.Equal(SKColors.Red, Middle(host));
        }

        // The new text is as long as the old one, so the size of the file does not give the change
        // away.
        Write(RedSquare.Replace("#ff0000", "#0000ff"));
        using (var host = Open())
            Assert.Equal(SKColors.Blue, Middle(host));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Pictures_look_the_same_after_their_memory_is_released_with_or_without_a_cache_file(bool hasCache)
    {
        Write(RedSquare);
        // A file in the place of the cache folder keeps the folder from being created, so no image
        // can be stored.
        if (!hasCache)
            File.WriteAllText(Path.Combine(folder, "cache"), "no folder");
        using var host = Open();
        Assert.Equal(SKColors.Red, Middle(host));
        // The next screenshot has to get the pixels back, from the cache file or, where there is
        // none, by other means.
        App.Art.ReleaseMappedPixels();
        Assert.Equal(SKColors.Red, Middle(host));
    }

    [Fact]
    public void A_picture_released_from_memory_is_drawn_from_its_file_again_when_next_shown()
    {
        Write(RedSquare);
        using var host = Open();
        Assert.Equal(SKColors.Red, Middle(host));
        // A changed file alone has no effect while the picture is in memory: it stays red until
        // Unload, and only then is the file read again and blue.
        Write(RedSquare.Replace("#ff0000", "#0000ff"));
        host.Step();
        Assert.Equal(SKColors.Red, Middle(host));
        App.Art.Unload(["test"]);
        host.Step();
        Assert.Equal(SKColors.Blue, Middle(host));
    }

    [Fact]
    public void Edges_of_a_sliced_picture_keep_their_width_when_it_is_stretched()
    {
        Write(
            """
            <svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100" data-slice="20 20 20 20">
            <rect width="100" height="100" fill="#ff0000"/><rect x="20" y="20" width="60" height="60" fill="#0000ff"/></svg>
            """
        );
        using var host = Open(image => (image.Width, image.Height) = (1000, 600));
        using var picture = SKBitmap.FromImage(host.TakeScreenshot(1080, 1920));
        // The image spans x = 40 to 1040. Its edges keep their 20 units, so red ends at 60 and
        // begins again at 1020; simply stretched tenfold, they would be 200 wide. The points lie 2
        // pixels or so beside each border.
        var colours = new[] { 41, 58, 62, 540, 1018, 1022, 1038 }.Select(x => picture.GetPixel(x, 960));
        Assert.Equal([SKColors.Red, SKColors.Red, SKColors.Blue, SKColors.Blue, SKColors.Blue, SKColors.Red, SKColors.Red], colours);
    }

    [Fact]
    public void Fine_stripes_scaled_down_a_lot_blend_into_their_average_colour()
    {
        var stripes = string.Concat(Enumerable.Range(0, 100).Select(i => $"""<rect x="{i * 8}" width="4" height="800" fill="#ffffff"/>"""));
        Write($"""<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 800 800">{stripes}</svg>""");
        using var host = Open(image => (image.Width, image.Height) = (800, 800));
        // Has the picture drawn at full size first, so that the small one below may be made from a
        // large image.
        host.TakeScreenshot(1080, 1920).Dispose();
        App.Root.Children[0].Scale = .1f;
        using var picture = SKBitmap.FromImage(host.TakeScreenshot(1080, 1920));
        // At a tenth of the size a stripe and its gap share .8 of a pixel. Half of it is white,
        // which makes about 127; picking single points instead would give a pattern of light and
        // dark.
        for (int x = 510; x < 570; x++)
            Assert.InRange(picture.GetPixel(x, 960).Red, 110, 145);
    }

    [Fact]
    public void Images_are_redrawn_to_suit_a_new_window_size()
    {
        Write(RedSquare);
        using var host = Open(drawsInBackground: true);
        // The image is 400 of 1080 units wide, which makes 200, 400 and 100 pixels in these
        // windows. The stored images are a hundredth larger. The last window is smaller than those
        // before, so shrinking counts too.
        foreach (var (height, side) in new[] { (960, 202), (1920, 404), (480, 101) })
        {
            host.TakeScreenshot(height * 9 / 16, height).Dispose();
            host.Step(1.1f);
            string size = $"-{side}x{side}";
            bool isDrawn = SpinWait.SpinUntil(() => Directory.GetFiles(Path.Combine(folder, "cache", "pictures")).Any(file => file.EndsWith(size)), 60_000);
            Assert.True(isDrawn, size);
        }
    }

    [Fact]
    public void A_picture_that_is_enlarged_again_gets_a_sharper_image_each_time()
    {
        Write(RedSquare);
        using var host = Open(drawsInBackground: true);
        for (int images = 1; images <= 3; images++)
        {
            // Every try draws a frame and counts the files. Earlier images stay in the cache, so
            // each doubling of the width has to add exactly one.
            bool isDrawn = SpinWait.SpinUntil(
                () =>
                {
                    host.TakeScreenshot().Dispose();
                    return Directory.GetFiles(Path.Combine(folder, "cache", "pictures")).Length == images;
                },
                60_000
            );
            Assert.True(isDrawn, $"image {images}");
            App.Root.Children[0].Width *= 2;
        }
    }

    [Fact]
    public void A_photograph_is_also_saved_if_it_shows_a_picture_that_cannot_get_sharper()
    {
        Write(RedSquare);
        using var host = Open();
        using var pixel = new SKBitmap(1, 1);
        // A decoded image of one pixel has no SVG file from which a sharper one could be drawn.
        // Saving must not wait for that.
        Assert.True(ArtStore.TryDecode("pixel", pixel.Encode(SKEncodedImageFormat.Png, 100).ToArray(), out var downloaded));
        var subject = App.Root.Children[0];
        ((Image)subject).Picture = downloaded;
        string file = Path.Combine(folder, "photograph.png");
        bool isDone = false;
        subject.Run(Photograph.Save(subject, width: 100, file, problem =>
            {
                Assert.Null(problem);
                isDone = true;
            }));
        host.Step(3);
        // Saving goes on only as the host steps, so each try takes a step before it looks at
        // isDone.
        Assert.True(SpinWait.SpinUntil(() => host.Step() != null && isDone, 60_000));
        using var saved = SKBitmap.Decode(file);
        Assert.Equal(100, saved.Width);
        Assert.Empty(host.Errors);
    }

    void Write(string svg)
    {
        Directory.CreateDirectory(Path.Combine(folder, "art"));
        File.WriteAllText(Path.Combine(folder, "art", "test.svg"), svg);
    }

    /// <summary>
    /// The change is applied before the image joins the scene, so the first frame shows it already.
    /// </summary>
    Host Open(Action<Image>? change = null, bool drawsInBackground = false) =>
        new(
            () =>
            {
                var image = new Image("test") { Width = 400, Height = 400 };
                change?.Invoke(image);
                App.Root.Add(image);
            },
            settings: usual => usual with { DrawsInBackground = drawsInBackground, ContentFolder = folder, CacheFolder = Path.Combine(folder, "cache") }
        );

    static SKColor Middle(Host host)
    {
        using var picture = SKBitmap.FromImage(host.TakeScreenshot());
        // Lies within the image of 400 units in the middle of the window, close to its centre.
        return picture.GetPixel(270, 481);
    }
}
