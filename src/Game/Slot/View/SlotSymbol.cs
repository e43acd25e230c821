using Hopreel.Game.Slot.Rules;

namespace Hopreel.Game.Slot.View;

/// <summary>A tile on a reel.</summary>
/// <param name="share">How large it is drawn, compared with its picture.</param>
public sealed class SlotSymbol(float share) : Image
{
    /// <summary>How much narrower and flatter it looks at that distance from the reel's middle, where the drum turns away.</summary>
    const float Narrower = .2f, Flatter = .3f, Distance = 1000;

    public Symbols ID { get; private set; } = Symbols.End;

    public bool IsBlurred { get; private set; }

    public void SetIcon(Symbols id, bool blur)
    {
        if (id == ID && blur == IsBlurred) return;
        (ID, IsBlurred) = (id, blur);
        Name = id.ToString();
        Picture = App.Art.Get(PictureOf(id, blur));
    }

    /// <param name="height">Above the reel's middle, or below it.</param>
    public void PlaceAt(float height)
    {
        Y = height;
        float away = Math.Min(1, Math.Abs(height) / Distance);
        Size = new Vector2(Picture!.Width * (1 - Narrower * away), Picture.Height * (1 - Flatter * away)) * share;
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
