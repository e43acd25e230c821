namespace Hopreel.Common.Ui.Kit.Marks;

/// <summary>A picture that comes down like a stamp on paper.</summary>
public sealed class Stamp(string picture) : Image(picture)
{
    const float Seconds = .22f,
        StartScale = 2.2f;

    public Tween ComeDown()
    {
        Active = true;
        return this.ScaleFrom(StartScale, Seconds).Ease(Ease.InCubic).OnComplete(() => AudioManager.PlayUISound("purchase"));
    }
}
