using Hopreel.Game.Slot.View;

namespace Hopreel.Game.Slot.Wins;

/// <summary>A wild that covers a whole reel: a curtain drops over the reel, with a bear in front of it. The bear waves when a win includes the reel.</summary>
public sealed class ExpandingWildSymbol : SceneObject
{
    const float DropTime = .5f,
        CloseTime = .3f,
        BearWidth = 220,
        BearFoot = 60,
        CapWidth = 210,
        CapY = 170;

    readonly Skeleton bear = new("bear", "idle"),
        cap = new("symbols/wild", "cheer");

    public ExpandingWildSymbol(ReelGrid grid, int reel)
    {
        (Width, Height, Pivot, ClipRadius) = (grid.CellSize.X, ReelGrid.Height, new(.5f, 1), 0);
        Position = grid[reel] + new Vector2(0, Height / 2);
        Add(new Image("grand/curtain") { Anchor = Anchor.Fill }, cap, bear);
        (bear.Anchor, bear.Y, bear.Scale) = (Anchor.Bottom, BearFoot, Width / BearWidth);
        (cap.Y, cap.Scale) = (CapY, Width / CapWidth);

        ScaleY = 0;
        this.ScaleTo(1, DropTime).Ease(Ease.OutBounce);
    }

    public void ShowWin()
    {
        bear.Player.Play("wave", loop: true);
        Add(Sparkle.StarBurst());
    }

    public void EndWin() => bear.Player.Play("idle");

    public void CloseAndDestroy()
    {
        this.KillTweens();
        this.ScaleTo(1, 0, CloseTime).Ease(Ease.Linear).OnComplete(Destroy);
    }
}
