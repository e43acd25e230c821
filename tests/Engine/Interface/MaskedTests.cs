/*
 * Checks Masked by drawing a white patch through a smaller one and reading two pixels from a
 * screenshot a tenth the size of the canvas. Pixel 54, 96 is the middle of the mask. Pixel 74 is
 * 200 units to the right, beyond the mask but within the child.
 */
using SkiaSharp;

namespace Hopreel.Tests.Engine.Interface;

public class MaskedTests
{
    sealed class Patch : SceneObject
    {
        protected override void Draw(Painter painter) => painter.Canvas.DrawRect(Bounds, painter.Fill(SKColors.White));
    }

    // Expected brightness, 0 to 255, in the middle, where the mask is, and beside the mask.
    [Theory]
    [InlineData(false, 1, 1, 0xff, 0)]
    [InlineData(true, 1, 1, 0, 0xff)]
    [InlineData(true, 1, .5f, 0x7f, 0xff)]
    [InlineData(false, 0, 1, 0, 0)] // the mask is scaled to nothing
    public void Children_show_only_where_the_mask_is_or_only_where_it_is_not(bool cutsOut, float scale, float opacity, int middle, int beside)
    {
        using var host = new Host();
        var mask = new Patch { Scale = scale, Opacity = opacity };
        var masked = new Masked
        {
            Mask = mask,
            CutsOut = cutsOut,
            Children = [new Patch { Width = 1000, Height = 1000 }],
        };
        App.Root.Add(masked);
        Assert.Equal((middle, beside), Seen());
        // An inactive mask no longer masks, so the child shows everywhere in both modes, unlike
        // with a mask scaled to nothing.
        mask.Active = false;
        Assert.Equal((0xff, 0xff), Seen());

        (int, int) Seen()
        {
            using var picture = host.TakeScreenshot(108, 192);
            using var pixels = picture.PeekPixels();
            return (pixels.GetPixelColor(54, 96).Red, pixels.GetPixelColor(74, 96).Red);
        }
    }
}
