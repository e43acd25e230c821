using Hopreel.Game.Slot.Rules;

namespace Hopreel.Game.Slot.View;

/// <summary>A tile on a reel.</summary>
/// <param name="share">How large it is drawn, compared with its picture.</param>
public sealed class SlotSymbol(float share) : Image
{
    public Symbols ID { get; private set; } = Symbols.End;

    public bool IsBlurred { get; private set; }

    public void SetIcon(Symbols id, bool blur)
    {
        if (id == ID && blur == IsBlurred) return;
        (ID, IsBlurred) = (id, blur);
        Name = id.ToString();
        Picture = App.Art.Get(PictureOf(id, blur));
        Size = new Vector2(Picture.Width, Picture.Height) * share;
    }

    public static string PictureOf(Symbols id, bool blur) => $"symbols/{id.FileName()}{(blur ? "-blur" : "")}";

    /// <summary>It puffs itself up for a moment: here I am.</summary>
    public void PuffUp()
    {
        this.KillTweens();
        this.ScaleTo(1.2f, .14f).Ease(Ease.OutQuad).OnComplete(() => this.ScaleTo(1, .55f).Ease(Ease.OutElastic));
    }

    /// <summary>The reel has come to rest with a knock.</summary>
    public void Squash()
    {
        this.KillTweens();
        (ScaleX, ScaleY) = (1.07f, .9f);
        this.ScaleTo(1, .35f).Ease(Ease.OutElastic);
    }
}
