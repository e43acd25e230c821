namespace Hopreel.Game.Ui.Kit;

/// <summary>A feature's icon on the map: round, with a word or a countdown under it and a badge on its shoulder.</summary>
public class RoundIcon : Button
{
    const float Side = 132, IconSide = 86, FaceRise = 9;

    public RoundIcon(string icon, string textKey) : base("kit/button-round")
    {
        Name = textKey;
        (Width, Height) = (Side, Side);
        Add(new KitIcon(icon, IconSide) { Y = FaceRise });
        Add(new SceneObject("Tag")
        {
            Anchor = Anchor.Bottom, Y = -4, Width = 146, Height = 46,
            Children =
            [
                new Image("kit/button-round-label") { Anchor = Anchor.Fill },
                Tag = new Caption(textKey, Styles.Number with { Size = 27, Outline = 0 }) { Anchor = Anchor.Fill, Width = -26, Height = -8 },
            ],
        });
        Add(Badge = new Badge { Anchor = Anchor.TopRight, X = -12, Y = -14 });
    }

    public Caption Tag { get; }

    public Badge Badge { get; }
}
