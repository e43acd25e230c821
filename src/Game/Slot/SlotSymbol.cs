/*
 * Shows a symbol's sharp or blurred picture and makes it jump when it wins, keeping the running
 * jump so that it can be stopped.
 */
using Hopreel.Engine.Motion;

namespace Hopreel.Game.Slot;

/// <summary>A tile on a reel.</summary>
public sealed class SlotSymbol : Image
{
    Tween? jump;

    public Symbols ID { get; private set; } = Symbols.End;

    public bool IsBlurred { get; private set; }

    public void SetIcon(Symbols id, bool blur)
    {
        // A new tile already counts as End and sharp, so asking for exactly that sets no picture.
        if (id == ID && blur == IsBlurred) return;
        (ID, IsBlurred) = (id, blur);
        Name = id.ToString();
        Picture = App.Art.Get(PictureOf(id, blur));
        SetNativeSize();
    }

    public static string PictureOf(Symbols id, bool blur) => $"symbols/{id.ToString().ToLowerInvariant()}{(blur ? "-blur" : "")}";

    /// <summary>It belongs to a win.</summary>
    public void ShowWin()
    {
        DestroyWinObject();
        jump = new Sequence(this)
            .Append(this.ScaleTo(1.16f, .18f).Ease(Ease.OutQuad))
            .Append(this.ScaleTo(1, .42f).Ease(Ease.OutBounce))
            .Wait(.25f)
            .Loop(3);
    }

    public void DestroyWinObject()
    {
        jump?.Kill();
        jump = null;
        // A jump killed midway can leave the tile enlarged.
        Scale = 1;
    }
}
