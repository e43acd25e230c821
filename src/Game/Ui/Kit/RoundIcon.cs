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
            Anchor = Anchor.Bottom, Y = -10, Width = 172, Height = 60, Touchable = true,
            Children =
            [
                new Image("kit/button-round-label") { Anchor = Anchor.Fill },
                Tag = new Caption(textKey, Styles.Number with { Size = 35, Outline = 0 }) { Anchor = Anchor.Fill, Y = 3, Width = -44, Height = -18 },
            ],
        });
        Add(Badge = new Badge { Anchor = Anchor.TopRight, X = -12, Y = -14 });
    }

    public Caption Tag { get; }

    public Badge Badge { get; }
}
