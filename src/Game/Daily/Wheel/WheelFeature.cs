using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Tooltips;
using Hopreel.Game.Slot.View;

namespace Hopreel.Game.Daily.Wheel;

/// <summary>The bonus wheel. Each day's first turn costs no coins.</summary>
public sealed class WheelFeature : Feature
{
    public override WindowTemplate[] Windows => [WindowTemplate.Of<UIWheelWindow>("Turnplate")];

    public override SavePart[] Save => [SavePart.Of<WheelData>("turnplateData")];

    public override Action[] Managers => [WheelController.Wake];

    public override MapIcon[] Icons =>
    [
        new("icons/bonus-wheel", "HUD.Icon.Wheel")
        {
            Importance = Importance.High,
            Waits = () => WheelController.HasPresent ? 1 : 0,
            Opens = () => UIMainController.Open<UIWheelWindow>(),
            OpensAbove = settings => settings.TurnplateOpenLevel,
        },
    ];

    public override TooltipData[] Tooltips =>
        [new BubbleTooltip("Tooltip.Wheel", "HUD.Icon.Wheel", game => game.IsAbove(settings => settings.TurnplateOpenLevel))];

    public override IEnumerable<LocalNotification> Reminders =>
        GameController.Instance!.IsAbove(settings => settings.TurnplateOpenLevel) ? [new("Turnplate", App.Clock.Local.AddDays(1), "bonus-wheel", "Turnplate")] : [];

    public override string[] Pictures => ["wheel"];

    // Players who have run out of carrots may win some here.
    public override void Register() =>
        UIAskAdsPopup.Elsewhere.Bring(("Turnplate.Title", settings => settings.TurnplateOpenLevel, () => UIMainController.Open<UIWheelWindow>()));
}
