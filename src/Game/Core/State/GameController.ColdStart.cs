namespace Hopreel.Game.Core.State;

/// <summary>What follows the first arrival on the map and the end of loading.</summary>
public sealed partial class GameController
{
    /// <summary>Seconds after which the map answers to touches; until then features bring themselves up to date.</summary>
    const float MapButtonsDelay = 1.5f;

    /// <summary>The loading window has closed: the HUD may show.</summary>
    public void FullCompleteLoading()
    {
        if (App.Scenes.Active != SceneNames.Map) return;
        ShowGameUIHud();
        var storage = GlobalStorageController.Instance.LocalStorage;
        if (storage.IsSaveLost) UILostConnectionPopup.Tell(PopupMessage.SaveLost, _ => storage.IsSaveLost = false);
    }

    public void HideGameUIHud() => GameUI?.HideHUD();

    public void ShowGameUIHud() => GameUI?.ShowHUD();

    IEnumerator<Wait> ColdEnter()
    {
        yield return Wait.Until(() => UIMainController.HasInstance && GameUI != null);
        GameUI!.UpdateElements();
        yield return Wait.Seconds(MapButtonsDelay);
        GameUI.EnableBottomSlideMenu(true);
    }
}
