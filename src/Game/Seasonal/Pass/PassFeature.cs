/*
 * Hooks the season pass into the map, the save and the gift box. Managers creates
 * VintoPassController, whose Instance the tab's count, its ring and QueueAnnouncements read later,
 * so it must exist before they run.
 */
using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Map.Notices;

namespace Hopreel.Game.Seasonal.Pass;

/// <summary>The season pass: a series of steps that begins anew every month. Each step has a free gift, and one for players with the golden ticket.</summary>
public sealed class PassFeature : Feature
{
    public override SavePart[] SaveParts => [SavePart.Of<VintoPassData>("vintoPassData")];

    public override WindowTemplate[] Windows =>
        [
            WindowTemplate.Of<UIVintoPassPopup>("VintoPassPopup"),
            WindowTemplate.Of<UIBattlePassEventPopup>("BattlePassEventPopup"),
            WindowTemplate.Of<UIReceiveBattlePassPopup>("ReceiveBattlePassPopup"),
            WindowTemplate.Of<UIBattlePassOfferPopup>("BattlePassOfferPopup"),
        ];

    public override string[] PreloadedArtFolders => ["pass"];

    public override Action[] Managers => [VintoPassController.EnsureCreated];

    public override MapTab[] Tabs =>
        [
            new(BottomMenu.Episode, "icons/pass")
            {
                // PresentCount uses the same UnclaimedCount that turns the ring of
                // IconVintoPassView green: 3 untaken gifts give a count of 3 and a green ring, 0
                // hides the green.
                OpensAbove = settings => settings.VintoPassOpenMatchLevel,
                Window = UIMainController.Window<UIVintoPassPopup>,
                PresentCount = () => VintoPassController.Instance.UnclaimedCount,
                Children = [new IconVintoPassView()],
            },
        ];

    public override GoalSign[] Signs => [new PassSign()];

    public override Notice[] Notices => [new UIBannerVintoPass()];

    /// <summary>
    /// Ties Goods.SeasonPass to a window of its own, which opens only when the lambda is called.
    /// </summary>
    public override void Register() => UIOpenGiftBoxPopup.SeparateWindows.Supply(Goods.SeasonPass, () => UIMainController.Open<UIReceiveBattlePassPopup>());

    public override void QueueAnnouncements() => VintoPassController.Instance.Announce();
}
