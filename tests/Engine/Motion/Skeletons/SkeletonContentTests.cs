/*
 * Checks the rigs in the content folder beside the test program, and that a hidden rabbit really
 * disappears from the rendered picture.
 */
using SkiaSharp;

namespace Hopreel.Tests.Engine.Motion.Skeletons;

public class SkeletonContentTests
{
    /// <summary>
    /// Static fields are set in the order written, so content has to come before rigs.
    /// </summary>
    static readonly string content = Path.Combine(AppContext.BaseDirectory, "content"),
        rigs = Path.Combine(content, "rigs");

    public static TheoryData<string> RigFiles =>
        [.. Directory.GetFiles(rigs, "*.json", SearchOption.AllDirectories).Select(file => Path.GetRelativePath(rigs, file))];

    [Theory]
    [MemberData(nameof(RigFiles))]
    public void Every_rig_has_clips_and_all_of_its_pictures_exist(string file)
    {
        // The callback adds ".json" itself, so the extension is removed first. It may also be
        // asked for another rig whose clips this one uses.
        var rig = RigReader.Read(Path.ChangeExtension(file, null), name => File.ReadAllText(Path.Combine(rigs, name + ".json")), new Log());
        Assert.NotEmpty(rig.ClipNames);
        Assert.All(rig.Pictures, picture => Assert.True(File.Exists(Path.Combine(content, "art", picture + ".svg")), picture));
    }

    [Fact]
    public void A_rabbit_hidden_in_its_hat_is_not_visible_above_or_below_it()
    {
        using var host = new Host();
        var rabbit = App.Root.Add(new Skeleton("rabbit", "idle"));
        // Shows that this spot does catch the fur, which gives the check after hiding its meaning.
        Assert.True(ShowsFurAbove(host));

        rabbit.Player.Play("hidden");
        host.Step(.5f);
        Assert.False(ShowsFurAbove(host));
        Assert.Equal(SKColors.Black, PixelAt(host, 0, -60));
        Assert.Empty(host.Errors);
    }

    static bool ShowsFurAbove(Host host) => PixelAt(host, 0, 240) is { Red: > 200, Green: > 200, Blue: > 200 };

    static SKColor PixelAt(Host host, int x, int y)
    {
        using var picture = host.TakeScreenshot();
        using var pixels = SKBitmap.FromImage(picture);
        // The picture has half the scene's size, its origin at the top left and y pointing down,
        // so (0, 240) becomes (270, 360).
        return pixels.GetPixel(270 + x / 2, 480 - y / 2);
    }
}
