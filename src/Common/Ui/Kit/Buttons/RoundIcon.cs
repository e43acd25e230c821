namespace Hopreel.Common.Ui.Kit.Buttons;

/// <summary>A round icon on the map, with a text or a countdown below it and a badge at its upper right corner.</summary>
public class RoundIcon : Button
{
    const float Side = 132,
        IconSide = 86,
        FaceRise = 9;

    public RoundIcon(string icon, string textKey)
        : base("kit/button-round")
    {
        Name = textKey;
        (Width, Height) = (Side, Side);
        Add(new Shine { ShouldShine = () => Badge!.IsRed });
        Add(new KitIcon(icon, IconSide) { Y = FaceRise });
        Add(
            Tag = new Plate(textKey)
            {
                Anchor = Anchor.Bottom,
                Y = -10,
                Touchable = true,
            }
        );
        Add(
            Badge = new Badge
            {
                Anchor = Anchor.TopRight,
                X = -12,
                Y = -14,
            }
        );
    }

    public Plate Tag { get; }

    public Badge Badge { get; }

    /// <summary>Whether the icon is red, because a prize waits here for the player.</summary>
    public bool IsRed
    {
        get;
        set
        {
            if (field != value)
                SetPicture(value ? "kit/button-round-red" : "kit/button-round");
            field = value;
        }
    }
}
