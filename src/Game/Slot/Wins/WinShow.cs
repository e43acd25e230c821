using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.View;

namespace Hopreel.Game.Slot.Wins;

/// <summary>
/// Shows in front of the machine what a spin has won: its cells light up, their symbols play, and a great win is
/// celebrated. All of it lies below this object and below the lights, so it ends by clearing them.
/// </summary>
/// <param name="lights">Between the reels and the machine's front.</param>
public sealed class WinShow(SceneObject lights) : SceneObject
{
    const float FrameMargin = 60;

    /// <summary>Seconds from one symbol's leap to the next one's.</summary>
    const float Wave = .07f;

    public void ShowCells(IEnumerable<RayCaster> cells)
    {
        Clear();
        var won = cells.ToArray();
        foreach (var cell in won)
        {
            var place = SlotCabinet.Cell(cell.Reel, cell.Row);
            lights.Add(new WinLight { Position = place });
            var frame = Add(new Image("machine/win-cell") { Position = place, Width = SlotCabinet.CellWidth + FrameMargin, Height = SlotCabinet.CellHeight + FrameMargin });
            frame.ScaleFrom(1.25f, .3f).Ease(Ease.OutBack);
        }
        // In front of all frames, so that each can leap over its neighbour's.
        for (int i = 0; i < won.Length; i++)
            Add(new WinSymbolBehavior(won[i].ID, i * Wave) { Position = SlotCabinet.Cell(won[i].Reel, won[i].Row) });
    }

    /// <summary>Stars fly from every cell that is lit.</summary>
    public void ThrowStars()
    {
        foreach (var light in lights.Children)
        {
            var stars = Sparkle.StarBurst(9);
            stars.Position = light.Position;
            Add(stars);
        }
    }

    public void Clear()
    {
        lights.DestroyChildren();
        DestroyChildren();
    }
}
