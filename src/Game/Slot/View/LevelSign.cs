/*
 * Polls the level in each update: the bar follows its progress every time, while the caption and
 * reward picture are renewed only when the level number differs from the one shown.
 */
using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Slot.Machine;

namespace Hopreel.Game.Slot.View;

/// <summary>A sign on the map with the progress towards the next level and its reward.</summary>
public sealed class LevelSign : GoalSign
{
    const float RewardSide = 118;

    readonly SlotLevel level = new();
    int shown;

    public LevelSign()
        : base("icons/stars", () => null)
    {
        Name = "LevelSign";
        Clicked += () => UIGameWindow.Instance!.OnSlotMachineButtonClick();
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        Bar.Value = level.Progress;
        if (shown == level.Level)
            return;
        // Set before the text, because the caption's delegate reads this field.
        shown = level.Level;
        Plate.Words.SetText(() => Language.Get("HUD.ToLevel", shown + 1));
        Reward.DestroyChildren();
        Reward.Add(new PackIcon(SlotLevel.RewardOf(shown + 1), RewardSide));
    }
}
