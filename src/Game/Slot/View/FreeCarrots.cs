using Hopreel.Game.Ads;
using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Slot.Statistics;

namespace Hopreel.Game.Slot.View;

/// <summary>
/// A button beside the carrot counter that gives a few carrots for watching an act
/// (a short show in place of an ad). Visible only while the player has few carrots.
/// </summary>
public sealed class FreeCarrots : RoundIcon
{
    const int Count = 5;

    public FreeCarrots()
        : base("icons/carrot", "FreeCarrots.Tag")
    {
        Add(
            new KitIcon("icons/ads", 62)
            {
                Anchor = Anchor.TopLeft,
                X = 14,
                Y = -18,
            }
        );
        // The hand does not appear during a spin, because the spin may still win carrots.
        Add(
            new HelpingHand(() => Interactable && SlotController.Instance is not { ReelsSpin: true } && GameController.Instance.getCarrots() == 0)
            {
                Y = -20,
                ScaleX = -1,
            }
        );
        AddComponent(new UIAdvertisementButton(PlayType.OnFreeCarrotOnSlotMachine, Tag.Words, Give) { When = () => AdvertisementManager.IsShortOfCarrots });
    }

    public static void Give()
    {
        UIAnimationAssistant.main.Fly(GameController.Instance.AddPendingReward(Goods.Carrots, Count));
        MachineStatistics.Instance.OnAddCarrotiAA(Count);
    }
}
