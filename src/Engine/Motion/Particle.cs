using SkiaSharp;

namespace Hopreel.Engine.Motion;

struct Particle
{
    public Vector2 Place, Speed;
    public float Age, Life, Size, Angle, Spin, Phase;
    public SKColor Colour;
    public int Picture;
}
