using Hopreel.Game.Ui.Visual;
using Hopreel.Engine.Motion;

namespace Hopreel.Game.Slot;

/// <summary>The great SPIN button as it looks: orange to spin, red to stop the reels running by themselves.</summary>
public sealed class SpinButtonFace : Button
{
    const float WordRise = 28, WordRiseHeld = 8, HintY = -198;

    readonly Image face;
    readonly Caption word, hint;
    string picture = "machine/spin-idle";

    public SpinButtonFace() : base()
    {
        Name = "Spin";
        Silent = true;
        face = Add(new Image(picture));
        Size = face.Size;
        word = Add(new Caption("Button.SPIN", Styles.Button with { Size = 112, Outline = 12, Shadow = 7 }) { Y = WordRise });
        hint = Add(new Caption("Slot.HoldForAuto", Styles.Tag) { Y = HintY });
        Pressed += Show;
        Released += Show;
    }

    /// <summary>Whether the reels run by themselves, so that a tap stops that.</summary>
    public bool Auto
    {
        set
        {
            picture = value ? "machine/spin-stop" : "machine/spin-idle";
            word.Key = value ? "Button.STOP" : "Button.SPIN";
            hint.Active = !value;
            Show();
            face.Scale = .94f;
            face.ScaleTo(1, .4f).Ease(Ease.OutElastic).Unscaled();
        }
    }

    void Show()
    {
        face.Picture = App.Art.Get(!IsHeld ? picture : picture == "machine/spin-idle" ? "machine/spin-pressed" : $"{picture}-pressed");
        word.Y = IsHeld ? WordRiseHeld : WordRise;
    }
}
