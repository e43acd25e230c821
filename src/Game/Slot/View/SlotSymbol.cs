using Hopreel.Game.Slot.Rules;

namespace Hopreel.Game.Slot.View;

/// <summary>A tile on a reel.</summary>
/// <param name="tileScale">Scale of the tile, compared with its picture.</param>
public sealed class SlotSymbol(float tileScale) : Image
{
    /// <summary>Share of its width that a tile loses at <see cref="MaxLossDistance"/> from the reel's middle, because the drum curves away there.</summary>
    const float MaxWidthLoss = .2f;

    /// <summary>Share of its height that a tile loses at <see cref="MaxLossDistance"/> from the reel's middle, because the drum curves away there.</summary>
    const float MaxHeightLoss = .3f;

    const float MaxLossDistance = 1000;

    public Symbols ID { get; private set; } = Symbols.End;

    public bool IsBlurred { get; private set; }

    public void SetIcon(Symbols id, bool blur)
    {
        if (id == ID && blur == IsBlurred)
            return;
        (ID, IsBlurred) = (id, blur);
        Name = id.ToString();
        Picture = App.Art.Get(PictureOf(id, blur));
    }

    /// <param name="height">Height above the reel's middle; negative below it.</param>
    public void PlaceAt(float height)
    {
        Y = height;
        float away = Math.Min(1, Math.Abs(height) / MaxLossDistance);
        Size = new Vector2(Picture!.Width * (1 - MaxWidthLoss * away), Picture.Height * (1 - MaxHeightLoss * away)) * tileScale;
    }

    public static string PictureOf(Symbols id, bool blur) => $"symbols/{id.FileName()}{(blur ? "-blur" : "")}";

    /// <summary>Grows for a moment, to attract attention.</summary>
    public void PuffUp()
    {
        this.KillTweens();
        this.ScaleTo(1.2f, .14f).Ease(Ease.OutQuad).OnComplete(() => this.ScaleTo(1, .55f).Ease(Ease.OutElastic));
    }

    /// <summary>Flattens for a moment, because the reel has stopped.</summary>
    public void Squash()
    {
        this.KillTweens();
        (ScaleX, ScaleY) = (1.07f, .9f);
        this.ScaleTo(1, .35f).Ease(Ease.OutElastic);
    }
}
