using SkiaSharp;

namespace Hopreel.Game.Guests;

/// <summary>The upper part of a guest, who looks over an edge. A guest whom the player has not met yet is shown as a dark shape.</summary>
public sealed class GuestFace : SceneObject
{
    /// <summary>The share of the guest's height that is visible above the edge.</summary>
    const float VisibleShare = .69f;

    /// <summary>The height of a guest at scale 1.</summary>
    const float GuestHeight = 270;

    /// <summary>Each guest's animation is advanced by a random time up to this many seconds. Otherwise all guests would blink together.</summary>
    const float MaxClipOffset = 4;

    static readonly SKColor shadow = new(0x2c, 0x1c, 0x4e);

    public GuestFace(NPCConfigure guest, float width, float height)
    {
        bool isKnown = NPCController.Instance.IsNPCUnlocked(guest.id);
        (Name, Width, Height, ClipRadius) = (guest.template, width, height, 0);
        float scale = height / VisibleShare / GuestHeight;
        var face = Add(
            new Skeleton(guest.template, isKnown ? "idle" : null)
            {
                Y = height / 2 - GuestHeight * scale,
                Scale = scale,
                Tint = isKnown ? SKColors.White : shadow,
            }
        );
        face.Player.Advance(App.Random.Range(0, MaxClipOffset));
    }
}
