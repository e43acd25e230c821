using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Map.Travel;

namespace Hopreel.Game.Fairs;

/// <summary>
/// A sign on the map with the player's stars and the number needed for the next fair (the game's next map). With enough stars, a tap opens that fair.
/// </summary>
public sealed class ButtonArea : GoalSign
{
    const float RewardSide = 124;

    /// <summary>When the player has enough stars for the next fair, the sign counts as news until they have seen the map for this many seconds.</summary>
    const float NewsSeconds = 8;

    (AreaData?, int) shown;
    float newsAge;

    public ButtonArea()
        : base("icons/stars", () => null)
    {
        Name = "ButtonArea";
        Clicked += OpenFair;
    }

    public override bool HasUnshownProgress => newsAge < NewsSeconds && AreaController.IsStarChestFull();

    protected override void OnCreate()
    {
        base.OnCreate();
        var (loader, game) = (AssetBundlesLoader.Instance, GameController.Instance);
        loader.OnAssetBundleLoad += Refresh;
        game.OnSoftReset += Refresh;
        WhenDestroyed(() => loader.OnAssetBundleLoad -= Refresh);
        WhenDestroyed(() => game.OnSoftReset -= Refresh);
        Refresh();
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        if (AreaController.IsStarChestFull() && UIGameWindow.IsMapVisible)
            newsAge += App.Clock.Delta;
        Refresh();
    }

    void Refresh(string bundle) => Refresh();

    // After the last fair, the sign is hidden until a content bundle brings another fair.
    void Refresh()
    {
        var next = AreaController.GetNextAreaData();
        int stars = GameController.Instance.GetStars();
        if (shown == (next, stars))
            return;
        if (shown.Item1 != next)
            newsAge = 0;
        shown = (next, stars);
        Active = next != null;
        if (next == null)
            return;
        Bar.SetData(next.starNeeded, stars);
        Plate.Words.Key = AreaController.IsStarChestFull() ? "Fair.Open" : next.Name;
        Reward.DestroyChildren();
        Reward.Add(new KitIcon(next.icon, RewardSide));
    }

    static void OpenFair()
    {
        if (AreaController.IsStarChestFull())
            UIEpisodeUnlockPopup.Open();
        else
            UIMainController.Open<UIFairsPopup>();
    }
}
