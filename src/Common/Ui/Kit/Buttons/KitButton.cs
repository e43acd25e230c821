namespace Hopreel.Common.Ui.Kit.Buttons;

/// <summary>Green accepts, orange is the main action, red closes, blue stands aside, grey is off.</summary>
public enum ButtonColour { Green, Orange, Red, Blue, Grey }

/// <summary>A plump button with a word on it.</summary>
public sealed class KitButton : Button
{
    /// <summary>The button's lip lies in its picture, so the middle of its face is above the picture's.</summary>
    const float FaceRise = 14, WordMargin = 46;

    public KitButton(ButtonColour colour, string textKey, float width = 340) : base($"kit/button-{colour.FileName()}")
    {
        (Name, HeldDrop) = (textKey, 13);
        Width = width;
        if (colour == ButtonColour.Orange) Add(new Shine());
        Add(Word = new Caption(textKey, Styles.Button)
        {
            Anchor = Anchor.Fill, Y = FaceRise, Width = -WordMargin * 2, Height = -60,
        });
    }

    public Caption Word { get; }
}
