using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Tooltips;
using Hopreel.Game.Ads;
using Hopreel.Game.Slot.View;

namespace Hopreel.Game.Daily.Wheel;

/// <summary>The bonus wheel. Each day's first turn costs no coins.</summary>
public sealed class WheelFeature : Feature
{
    public const string Icon = "HUD.Icon.Wheel";

    public override WindowTemplate[] Windows => [WindowTemplate.Of<UIWheelWindow>("Turnplate")];

    public override SavePart[] SaveParts => [SavePart.Of<WheelData>("turnplateData")];

    public override Action[] Managers => [WheelController.EnsureCreated];

    public override MapIcon[] Icons =>
        [
            new("icons/bonus-wheel", Icon)
            {
                Importance = Importance.High,
                PresentCount = () => WheelController.IsNextTurnFree ? 1 : 0,
                OpenWindow = HasPrizes ? () => UIMainController.Open<UIWheelWindow>() : null,
                OpensAbove = settings => settings.TurnplateOpenLevel,
            },
        ];

    public override TooltipData[] Tooltips => [new BubbleTooltip("Tooltip.Wheel", Icon, _ => HasDailyAct) { Importance = Importance.High }];

    public override IEnumerable<LocalNotification> Reminders =>
        HasDailyAct ? [new("Turnplate", App.Clock.LocalTime.AddDays(1), "bonus-wheel", "Turnplate")] : [];

    public override string[] PreloadedArtFolders => ["wheel"];

    // Without prizes in the settings, players would pay for a turn and get nothing.
    static bool HasPrizes => ResourceManager.GetSettings<WheelSettings>().rewards.Count > 0;

    /// <summary>Whether the wheel is open and an act pays for each day's first turn, as the tooltip and the reminder promise.</summary>
    static bool HasDailyAct =>
        HasPrizes
        && GameController.Instance.IsFeatureOpen(settings => settings.TurnplateOpenLevel)
        && AdvertisementManager.Instance.SecondsUntilAct(PlayType.OnTurnplate) != null;

    // Points players who have run out of carrots to the wheel, because they may win some there.
    public override void Register() =>
        UIAskAdsPopup.OtherCarrotSource.Supply(
            ("Turnplate.Title", settings => HasPrizes ? settings.TurnplateOpenLevel : int.MaxValue, () => UIMainController.Open<UIWheelWindow>())
        );
}
