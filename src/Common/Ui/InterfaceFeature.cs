/*
 * Declares what the shared interface contributes to the game and hooks its sounds, scene and
 * curtain into global places. The overridden properties are plain descriptions: each read builds a
 * new array, and conditions or window lookups inside them are delegates that run later. Register
 * does the work with side effects, writing to static members and to App, so its handlers serve
 * buttons and skeletons of other features too.
 */
using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Map;
using Hopreel.Common.Ui.Map.Notices;
using Hopreel.Common.Ui.Map.Travel;
using Hopreel.Common.Ui.Tooltips;

namespace Hopreel.Common.Ui;

/// <summary>The feature that provides the map, the HUD, and the windows that all features use.</summary>
public sealed class InterfaceFeature : Feature
{
    /// <summary>If the player has fewer carrots than this, a tooltip tells them where to get more.</summary>
    const int EnoughCarrots = 15;

    public override WindowTemplate[] Windows =>
        [
            WindowTemplate.Of<UIGameWindow>("GameUI"),
            WindowTemplate.Of<UIMoreWindow>("More"),
            WindowTemplate.Of<UISettingsWindow>("Settings"),
            WindowTemplate.Of<UIQuitGamePopup>("QuitGamePopup"),
            WindowTemplate.Of<UIInformationWindowPopup>("InformationTextPopup"),
            WindowTemplate.Of<UIReceiveCurrencyPopup>("ReceiveCurrencyPopup"),
            WindowTemplate.Of<UIAlertWindowPopup>("AlertWindowPopup"),
            WindowTemplate.Of<UILostConnectionPopup>("LostConnection"),
            WindowTemplate.Of<UIAboutPopup>("AboutPopup"),
            WindowTemplate.Of<UITermsPopup>("TermsPopup"),
            WindowTemplate.Of<UIPrivacyPopup>("PrivacyPopup"),
            WindowTemplate.Of<UIFlyToolPopup>("FlyToolPopup"),
            WindowTemplate.Of<UILateRewardsPopup>("LateRewardsPopup"),
            WindowTemplate.Of<UIWaitBackground>("WaitBackground"),
            WindowTemplate.Of<UIBlackScreen>("BlackScreen"),
        ];

    public override SavePart[] SaveParts => [SavePart.Of<TooltipsData>("tooltipsData"), SavePart.Of<TravelData>("travelData")];

    /// <summary>
    /// The window lookup is passed as a method and not called here, so building the tab does not
    /// need the settings window.
    /// </summary>
    public override MapTab[] Tabs => [new(BottomMenu.Settings, "icons/settings") { Window = UIMainController.Window<UISettingsWindow> }];

    public override Notice[] Notices => [new Notice("world/paper-plane", "Notice.New"), new TipNotice()];

    /// <summary>
    /// The conditions read the game at each call: 14 carrots satisfy the first and 15 do not, while
    /// the second holds from the tenth spin on.
    /// </summary>
    public override TooltipData[] Tooltips =>
        [
            new BubbleTooltip("Tooltip.Carrots", "Carrot", game => game.getCarrots() < EnoughCarrots),
            new BubbleTooltip("Tooltip.Rabbit", "Tap rabbit", game => game.GetSpinCount() >= 10) { Importance = Importance.Low },
        ];

    public override string[] PreloadedArtFolders =>
        ["world", "kit", "icons", "characters/common", "characters/rabbit", "characters/bear", "characters/hand", "characters/title"];

    public override void Register()
    {
        Sparkle.Register();
        RewardTemplates.Register();
        App.Scenes.Register(SceneNames.Map, MapScene.Build);
        App.Screen.Curtain = App.Art.Get("world/curtain");
        // The first matching arm wins. The close button is recognised by name, whatever its type.
        // KitTab derives from Toggle, so its arm must precede that one; a KitSwitch gets
        // "ui_click" and a KitButton "ui_button".
        Button.ClickSound = button =>
            AudioManager.PlayTapSound(
                button switch
                {
                    { Name: PopupPanel.CloseName } => "ui_window_close",
                    KitTab => "page",
                    Toggle => "ui_click",
                    _ => "ui_button",
                }
            );
        // The audio manager is looked up at each event, not once at registration.
        Skeleton.EventFired = signal => AudioManager.Instance.AnimationSound(signal);
    }
}
