/*
 * Plugs the season pass, the treasure hunt and the special events into the game by overriding
 * members of Feature. It holds no state: the lists mostly carry delegates, which ask the
 * controllers or settings for the current state when they are called. The controllers behind
 * Managers have to exist before the delegates that use their Instance run, because those do not
 * check for null.
 */
using Hopreel.Game.Gifts;
using Hopreel.Game.Seasonal.Pass;
using Hopreel.Game.Seasonal.TimedEvents;
using Hopreel.Game.Seasonal.Treasure;
using Hopreel.Game.Ui.Hud;
using Hopreel.Game.Ui.Tooltips;

namespace Hopreel.Game.Seasonal;

/// <summary>What comes and goes with the calendar: the season pass, the treasure hunt, tournaments and other events.</summary>
public sealed class SeasonalFeature : Feature
{
    public override SavePart[] Save =>
    [
        SavePart.Of<EventData>("eventData"), SavePart.Of<VintoPassData>("vintoPassData"), SavePart.Of<EndlessTreasureData>("endlessTreasureData"),
    ];

    public override WindowTemplate[] Windows =>
    [
        WindowTemplate.Of<UIVintoPassPopup>("VintoPassPopup"), WindowTemplate.Of<UIBattlePassEventPopup>("BattlePassEventPopup"),
        WindowTemplate.Of<UIReceiveBattlePassPopup>("ReceiveBattlePassPopup"), WindowTemplate.Of<UIBattlePassOfferPopup>("BattlePassOfferPopup"),
        WindowTemplate.Of<UIEndlessTreasurePopup>("EndlessTreasurePopup"), WindowTemplate.Of<UISpecialEventPopup>("SpecialEventPopup"),
    ];

    public override string[] Pictures => ["pass", "treasure"];

    /// <summary>
    /// These are method references, so building the array wakes nothing. VintoPassController hooks
    /// up its token counter and level handler only in its Init.
    /// </summary>
    public override Action[] Managers => [VintoPassController.Wake, EndlessTreasureController.Wake, SpecialEventsController.Wake];

    /// <summary>
    /// Three fixed icons, then one for each special event in the settings: two events make five
    /// icons. Waits gives 1 or 0 here, as a flag.
    /// </summary>
    public override MapIcon[] Icons =>
    [
        new("icons/tournament", "HUD.Icon.StarTour") { OnLeft = true, OpensAbove = settings => settings.StarTourAttendLevelLeast },
        new("icons/treasure-map", "HUD.Icon.Treasure")
        {
            OnLeft = true, OpensAbove = settings => settings.EndlessTreasureOpenMatchLevel, Opens = () => UIMainController.Open<UIEndlessTreasurePopup>(),
            Waits = () => EndlessTreasureController.Instance!.Waits ? 1 : 0,
        },
        new("icons/clan-tournament", "HUD.Icon.ClanTour") { OnLeft = true, OpensAbove = settings => settings.ClanTourAttendLevelLeast },
        .. SpecialEventSettings.Current.items.Select(item => new MapIcon(item.look.icon, item.look.titleTextKey)
        {
            OnLeft = true, Importance = Importance.High, When = () => SpecialEventsController.RunOf(item) != null, Opens = () => UISpecialEventPopup.Open(item),
            SecondsLeft = () => SpecialEventsController.SecondsLeft(item), Waits = () => SpecialEventsController.GiftOf(item) != null ? 1 : 0,
        }),
    ];

    public override MapTab[] Tabs =>
    [
        new(BottomMenu.Episode, "icons/pass")
        {
            // The same setting decides VintoPassController.IsOpen, so change both together.
            OpensAbove = settings => settings.VintoPassOpenMatchLevel, Window = UIMainController.Window<UIVintoPassPopup>,
            Waits = () => VintoPassController.Instance!.Unclaimed, Children = [new IconVintoPassView()],
        },
    ];

    /// <summary>
    /// The second key matches the treasure icon's in Icons; rename them together.
    /// </summary>
    public override TooltipData[] Tooltips => [new BubbleTooltip("Tooltip.Treasure", "HUD.Icon.Treasure", _ => EndlessTreasureController.Instance!.IsOpen)];

    public override void Register() => UIOpenGiftBoxPopup.Celebrations[Goods.SeasonPass] = () => UIMainController.Open<UIReceiveBattlePassPopup>();

    /// <summary>
    /// Skips the IsNew check that the controller makes before announcing on a new level.
    /// </summary>
    public override void Greet() => VintoPassController.Instance!.Announce();
}
