using SkiaSharp;

namespace Hopreel.Game.Slot.Wins;

/// <summary>The light behind a winning symbol, with rotating rays.</summary>
public sealed class WinLight : Image
{
    const float RaysWidth = 460,
        DegreesPerSecond = 24;

    /// <summary>The rays are cut off this far inside the edge. The frame in front of them has round corners and hides the cut.</summary>
    const float Rim = 10;

    readonly Image rays;

    public WinLight()
        : base("machine/win-light")
    {
        var window = Add(
            new SceneObject
            {
                Anchor = Anchor.Fill,
                Width = -2 * Rim,
                Height = -2 * Rim,
                ClipRadius = 0,
            }
        );
        rays = window.Add(
            new Image("characters/common/rays")
            {
                Width = RaysWidth,
                Height = RaysWidth,
                Tint = new SKColor(0xff, 0xa0, 0x10),
            }
        );
        Opacity = 0;
        this.FadeTo(1, .12f);
    }

    protected override void OnUpdate() => rays.Rotation += DegreesPerSecond * App.Clock.Delta;
}
