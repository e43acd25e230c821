/*
 * Holds the state of one particle, which Particles keeps in an array and updates in place.
 */
using SkiaSharp;

namespace Hopreel.Engine.Motion;

struct Particle
{
    public Vector2 Position,
        Velocity;
    public float Age,
        Lifetime,
        Size,
        Angle,
        Spin,
        Phase;
    public SKColor Colour;
    public int PictureIndex;
}
