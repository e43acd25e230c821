namespace Hopreel.Common.Ui.Kit.Marks;

/// <summary>A picture that comes down like a stamp on paper.</summary>
public sealed class Stamp(string picture) : Image(picture)
{
    const float Seconds = .22f, Above = 2.2f;

    public Tween ComeDown()
    {
        Active = true;
        return this.ScaleFrom(Above, Seconds).Ease(Ease.InCubic).OnComplete(() => AudioManager.PlayUISound("purchase"));
    }
}
