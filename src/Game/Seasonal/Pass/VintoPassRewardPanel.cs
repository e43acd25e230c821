namespace Hopreel.Game.Seasonal.Pass;

/// <summary>One step of the pass, with the gifts on both sides of the road.</summary>
sealed class VintoPassRewardPanel : SceneObject
{
    public const float RowWidth = 880,
        RowHeight = 184;

    readonly VintoPassRewardItem free,
        paid;

    public VintoPassRewardPanel(int step)
    {
        (Name, Width, Height) = ($"Step {step + 1}", RowWidth, RowHeight);
        free = Add(new VintoPassRewardItem(PassTrack.Free, step) { Anchor = Anchor.Left, Pivot = new(0, .5f) });
        paid = Add(new VintoPassRewardItem(PassTrack.Pay, step) { Anchor = Anchor.Right, Pivot = new(1, .5f) });
    }

    /// <summary>World position of the padlock on the golden side.</summary>
    public Vector2 LockPosition => paid.MarkPosition;

    /// <param name="isReached">Whether the player has seen that the step is completed.</param>
    /// <param name="isGolden">Whether the player has seen that the golden side is unlocked.</param>
    public void Show(bool isReached, bool isGolden)
    {
        free.Show(isReached, isLocked: false);
        paid.Show(isReached, !isGolden);
    }
}
