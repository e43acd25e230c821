namespace Hopreel.Game.Ui.Visual;

/// <summary>A small plump button with a picture in place of a word.</summary>
public sealed class KitIconButton : Button
{
    const float FaceRise = 9;

    public KitIconButton(ButtonColour colour, string icon) : base(PictureOf(colour), PictureOf(colour) + "-pressed")
    {
        (Name, HeldDrop) = (icon, 11);
        Add(new Image(icon) { Y = FaceRise, Width = 72, Height = 72, KeepAspect = true });
    }

    static string PictureOf(ButtonColour colour) => $"kit/button-{colour.ToString().ToLowerInvariant()}-small";
}
