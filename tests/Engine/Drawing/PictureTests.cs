using SkiaSharp;

namespace Hopreel.Tests.Engine.Drawing;

public sealed class PictureTests : FolderTest
{
    const string RedSquare = """<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 10 10"><rect width="10" height="10" fill="#ff0000"/></svg>""";

    [Theory]
    [InlineData(null, "Could not find")]
    [InlineData("", "Root element")]
    [InlineData("<svg viewBox=\"0 0 10 10\"><rect", "")]
    [InlineData("<svg width=\"10\" height=\"10\"/>", "viewBox")]
    [InlineData("<svg viewBox=\"0 0 9000 10\"/>", "8192")]
    [InlineData("<svg viewBox=\"0 0 10 10\" data-slice=\"3\"/>", "data-slice")]
    public void A_bad_picture_is_told_once_and_a_placeholder_stands_in(string? svg, string reason)
    {
        if (svg != null) Write(svg);
        using var host = Open();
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
    public void Drawn_images_outlive_the_run_but_not_their_file_nor_their_own_damage()
    {
        Write(RedSquare);
        using (var host = Open()) Assert.Equal(SKColors.Red, Middle(host));
        string kept = Assert.Single(Directory.GetFiles(Path.Combine(folder, "cache", "pictures")));

        var green = new byte[new FileInfo(kept).Length];
        for (int i = 0; i < green.Length; i += 4) (green[i + 1], green[i + 3]) = (255, 255);
        File.WriteAllBytes(kept, green);
        using (var host = Open()) Assert.Equal(SKColors.Lime, Middle(host));

        // Broken off, and in its full length with nothing in it, as a power cut may leave it.
        foreach (var damaged in new[] { green[..20], new byte[green.Length] })
        {
            File.WriteAllBytes(kept, damaged);
            using var host = Open();
            Assert.Equal(SKColors.Red, Middle(host));
        }

        Write(RedSquare.Replace("#ff0000", "#0000ff"));
        using (var host = Open()) Assert.Equal(SKColors.Blue, Middle(host));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void What_is_left_to_its_file_looks_as_before_also_where_there_is_none(bool hasFile)
    {
        Write(RedSquare);
        if (!hasFile) File.WriteAllText(Path.Combine(folder, "cache"), "no folder");
        using var host = Open();
        Assert.Equal(SKColors.Red, Middle(host));
        App.Art.LeaveToFiles();
        Assert.Equal(SKColors.Red, Middle(host));
    }

    [Fact]
    public void A_forgotten_picture_is_drawn_again_when_it_is_seen_again()
    {
        Write(RedSquare);
        using var host = Open();
        Assert.Equal(SKColors.Red, Middle(host));
        Write(RedSquare.Replace("#ff0000", "#0000ff"));
        host.Step();
        Assert.Equal(SKColors.Red, Middle(host));
        App.Art.Forget(["test"]);
        host.Step();
        Assert.Equal(SKColors.Blue, Middle(host));
    }

    [Fact]
    public void Edges_of_a_sliced_picture_keep_their_width_when_it_is_stretched()
    {
        Write("""
            <svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100" data-slice="20 20 20 20">
            <rect width="100" height="100" fill="#ff0000"/><rect x="20" y="20" width="60" height="60" fill="#0000ff"/></svg>
            """);
        using var host = Open(image => (image.Width, image.Height) = (1000, 600));
        using var picture = SKBitmap.FromImage(host.Picture(1080, 1920));
        var colours = new[] { 41, 58, 62, 540, 1018, 1022, 1038 }.Select(x => picture.GetPixel(x, 960));
        Assert.Equal([SKColors.Red, SKColors.Red, SKColors.Blue, SKColors.Blue, SKColors.Blue, SKColors.Red, SKColors.Red], colours);
    }

    [Fact]
    public void Fine_stripes_shown_much_smaller_blend_into_their_mean()
    {
        var stripes = string.Concat(Enumerable.Range(0, 100).Select(i => $"""<rect x="{i * 8}" width="4" height="800" fill="#ffffff"/>"""));
        Write($"""<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 800 800">{stripes}</svg>""");
        using var host = Open(image => (image.Width, image.Height) = (800, 800));
        host.Picture(1080, 1920).Dispose();
        App.Root.Children[0].Scale = .1f;
        using var picture = SKBitmap.FromImage(host.Picture(1080, 1920));
        for (int x = 510; x < 570; x++) Assert.InRange(picture.GetPixel(x, 960).Red, 110, 145);
    }

    [Fact]
    public void Images_follow_the_size_of_the_window()
    {
        Write(RedSquare);
        using var host = Open(drawsAhead: true);
        foreach (var (height, side) in new[] { (960, 202), (1920, 404), (480, 101) })
        {
            host.Picture(height * 9 / 16, height).Dispose();
            host.Step(1.1f);
            string kept = $"-{side}x{side}";
            Assert.True(SpinWait.SpinUntil(() => Directory.EnumerateFiles(Path.Combine(folder, "cache", "pictures")).Any(file => file.EndsWith(kept)), 10_000), kept);
        }
    }

    void Write(string svg)
    {
        Directory.CreateDirectory(Path.Combine(folder, "art"));
        File.WriteAllText(Path.Combine(folder, "art", "test.svg"), svg);
    }

    Host Open(Action<Image>? change = null, bool drawsAhead = false) => new(() =>
    {
        var image = new Image("test") { Width = 400, Height = 400 };
        change?.Invoke(image);
        App.Root.Add(image);
    }, settings: usual => usual with { DrawsAhead = drawsAhead, ContentFolder = folder, CacheFolder = Path.Combine(folder, "cache") });

    static SKColor Middle(Host host)
    {
        using var picture = SKBitmap.FromImage(host.Picture());
        return picture.GetPixel(270, 481);
    }
}
