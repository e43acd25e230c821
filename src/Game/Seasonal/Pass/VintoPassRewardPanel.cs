namespace Hopreel.Game.Seasonal.Pass;

/// <summary>A step of the pass, with what it brings on both sides of the road.</summary>
sealed class VintoPassRewardPanel : SceneObject
{
    public const float RowWidth = 880, RowHeight = 184;

    readonly VintoPassRewardItem free, paid;

    public VintoPassRewardPanel(int step)
    {
        (Name, Width, Height) = ($"Step {step + 1}", RowWidth, RowHeight);
        free = Add(new VintoPassRewardItem(PassTrack.Free, step) { Anchor = Anchor.Left, Pivot = new(0, .5f) });
        paid = Add(new VintoPassRewardItem(PassTrack.Pay, step) { Anchor = Anchor.Right, Pivot = new(1, .5f) });
    }

    /// <summary>Where the padlock of the golden side hangs, in the world.</summary>
    public Vector2 LockPlace => paid.MarkPlace;

    /// <param name="isReached">The player has seen it filled.</param>
    /// <param name="isGolden">He has seen its golden side open.</param>
    public void Show(bool isReached, bool isGolden)
    {
        free.Show(isReached, isLocked: false);
        paid.Show(isReached, !isGolden);
    }
}
