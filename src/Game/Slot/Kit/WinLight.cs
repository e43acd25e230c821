/*
 * Fades in a picture over 0.12 seconds while its child image of rays turns in front of it.
 */
using Hopreel.Engine.Motion;
using SkiaSharp;

namespace Hopreel.Game.Slot.Kit;

/// <summary>The light behind a winning symbol, with rays that turn.</summary>
public sealed class WinLight : Image
{
    const float RaysWidth = 460, DegreesPerSecond = 24;

    readonly Image rays;

    public WinLight() : base("machine/win-light")
    {
        ClipRadius = 34;
        rays = Add(new Image("characters/common/rays") { Width = RaysWidth, Height = RaysWidth, Tint = new SKColor(0xff, 0xa0, 0x10) });
        Opacity = 0;
        this.FadeTo(1, .12f);
    }

    /// <summary>
    /// Scaling by the frame's seconds keeps the speed independent of the frame rate: 360 / 24 gives
    /// one turn in 15 seconds.
    /// </summary>
    protected override void OnUpdate() => rays.Rotation += DegreesPerSecond * App.Clock.Delta;
}
