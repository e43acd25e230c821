/*
 * Stacks one row for each name in guests, and each name must be a rig with the clips "idle" and
 * "walk" and a bone called "face". The skeletons and the ground stand on the same line of a row,
 * so their feet can be compared. Ground moves by the game's clock, and Portrait centres the face
 * by reading the bone's position.
 */
using SkiaSharp;

namespace Hopreel.Picture;

/// <summary>The fairs' guests: standing, at half that size, walking over moving ground, and as a portrait in a round frame.</summary>
sealed class GuestSheet : SceneObject
{
    static readonly string[] guests = ["hedgehog", "otter", "fox", "toucan", "mooncat", "raccoon"];

    public GuestSheet()
    {
        Anchor = Anchor.Fill;
        Add(new ScreenOverlay { Colour = new(0x5f, 0xa8, 0x4e) });
        for (int i = 0; i < guests.Length; i++)
        {
            // The rows are 318 apart, from 655 for the first guest down to 655 - 5 * 318 = -935
            // for the sixth.
            float ground = 960 - 305 - i * 318;
            Add(
                new Skeleton(guests[i], "idle") { X = -410, Y = ground },
                new Skeleton(guests[i], "idle")
                {
                    X = -230,
                    Y = ground,
                    ScaleX = .5f,
                    ScaleY = .5f,
                },
                new Ground { X = 60, Y = ground },
                new Skeleton(guests[i], "walk") { X = 60, Y = ground },
                new Portrait(guests[i]) { X = 390, Y = ground + 130 }
            );
        }
    }

    /// <summary>Moves as fast as the walking guest above it should, to show whether the feet slide.</summary>
    sealed class Ground : SceneObject
    {
        const float Speed = 90,
            Gap = 45;

        public Ground() => (Width, Height) = (320, 12);

        protected override void Draw(Painter painter)
        {
            painter.Canvas.DrawRect(Bounds, painter.Fill(new SKColor(0x3c, 0x7a, 0x3a)));
            // The first stripe starts between 0 and 45 and moves left: at 0 s it is at 45, at 0.25
            // s at 45 - 22.5 = 22.5, and at 0.5 s the pattern repeats.
            for (float x = Gap - (float)(App.Clock.Now * Speed % Gap); x < Width; x += Gap)
                painter.Canvas.DrawRect(Bounds.Left + x, Bounds.Top, 4, Height, painter.Fill(SKColors.White));
        }
    }

    sealed class Portrait : SceneObject
    {
        const float Side = 200;

        public Portrait(string guest)
        {
            (Width, Height) = (Side, Side);
            var shown = new Skeleton(guest, "idle");
            var face = shown.Player.BonePosition("face");
            // Shifts the whole guest against the position of its face, which puts the face in the
            // middle of the mask.
            shown.Position = new(-face.X, -face.Y);
            Add(
                new Masked
                {
                    Mask = new Image("kit/spot") { Width = Side, Height = Side },
                    Children = [new ScreenOverlay { Colour = new(0x8a, 0x5c, 0xe0) }, shown],
                }
            );
        }
    }
}
