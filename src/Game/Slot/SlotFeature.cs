/*
 * Declares what the slot machine adds to the game, from windows and save parts to tooltips and art
 * folders. The properties are expression-bodied, so each read builds a new array and changes to a
 * returned one do not last. Register hands over two functions that read the SlotsDataLT part,
 * which SaveParts lists.
 */
using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Map.Notices;
using Hopreel.Common.Ui.Tooltips;
using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Slot.MiniGames;
using Hopreel.Game.Slot.Statistics;
using Hopreel.Game.Slot.View;

namespace Hopreel.Game.Slot;

/// <summary>The slot machine and its mini-games.</summary>
public sealed class SlotFeature : Feature
{
    public const string RainbowTip = "HUD.RainbowTime.Tip";

    /// <summary>
    /// The map points out a running rainbow effect only if at least this many seconds of it
    /// are left, because the player still has to get to the slot machine to use its luck.
    /// </summary>
    const int MinRainbowSeconds = 60;

    public override WindowTemplate[] Windows =>
        [
            WindowTemplate.Of<UISlotMachinePopup>("SlotMachinePopup") with
            {
                IsPreloaded = true,
            },
            WindowTemplate.Of<UIPayTablePopup>("PayTablePopup"),
            WindowTemplate.Of<UIAskAdsPopup>("AskAdsPopup"),
            WindowTemplate.Of<SLRaidPopup>("SLRaidPopup"),
            WindowTemplate.Of<SLAttackPopup>("SLAttackPopup"),
        ];

    public override SavePart[] SaveParts => [SavePart.Of<SlotsDataLT>("slotsDataLT"), SavePart.Of<SlotsDataCurrentSession>("slotsDataCur")];

    public override Action[] Managers => [MachineStatistics.EnsureCreated];

    public override GoalSign[] Signs => [new LevelSign()];

    public override Notice[] Notices => [new WinningsNotice()];

    public override SceneObject[] BoothObjects => [new MachineSign()];

    /// <summary>
    /// The first bubble needs a choice of machines, so a single available name is not enough. The
    /// limit of the second is inclusive: 60 seconds left still qualify, 59 do not.
    /// </summary>
    public override TooltipData[] Tooltips =>
        [
            new BubbleTooltip("Tooltip.Machines", MachineSign.ObjectName, _ => SlotMachines.AvailableNames.Length > 1) { Importance = Importance.High },
            new BubbleTooltip(RainbowTip, "RainbowTime", game => game.TimedRainbow.SecondsLeft >= MinRainbowSeconds) { Importance = Importance.High },
        ];

    public override string[] PreloadedArtFolders => ["machine", "symbols", "characters/candymachine", "characters/woodenspoon"];

    public override void Register()
    {
        // The save part is looked up inside the function, so the points are those at the time it
        // runs, not at registration. A negative count becomes 0.
        GameController.TotalLevelPoints.Supply(() => (long)Math.Max(StorageController.Part<SlotsDataLT>().levelPoints, 0));
        AnalyticsEvent.MachineTotals.Supply(() => StorageController.Part<SlotsDataLT>().slotMachine);
    }
}
