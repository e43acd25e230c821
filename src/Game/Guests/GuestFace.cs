using SkiaSharp;

namespace Hopreel.Game.Guests;

/// <summary>A guest who looks out over an edge; of one whom the player has yet to meet, his shadow.</summary>
public sealed class GuestFace : SceneObject
{
    /// <summary>How much of him is seen, and how large he would be to fill a height of 1.</summary>
    const float Seen = .72f, Tall = 270;

    /// <summary>Seconds by which one may be ahead of another, or they would all blink together.</summary>
    const float Ahead = 4;

    static readonly SKColor shadow = new(0x2c, 0x1c, 0x4e);

    public GuestFace(NPCConfigure guest, float width, float height)
    {
        bool isKnown = NPCController.Instance!.IsNPCUnlocked(guest.id);
        (Name, Width, Height, ClipRadius) = (guest.template, width, height, 0);
        float scale = height / Seen / Tall;
        var face = Add(new Skeleton(guest.template, isKnown ? "idle" : null) { Y = height / 2 - Tall * scale, Scale = scale, Tint = isKnown ? SKColors.White : shadow });
        face.Player.Advance(App.Random.Range(0, Ahead));
    }
}
