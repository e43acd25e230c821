using Hopreel.Common.Ui.Map.Travel;

namespace Hopreel.Game.Fairs;

/// <summary>A sign on the map with the player's stars and the number needed for the next fair. With enough stars, a tap opens that fair.</summary>
public sealed class ButtonArea : GoalSign
{
    const float RewardSide = 124;

    /// <summary>For this many seconds after the player has enough stars, the sign counts as news.</summary>
    const float NewsSeconds = 8;

    (AreaData?, int) shown;
    float told;

    public ButtonArea() : base("icons/stars", () => null)
    {
        Name = "ButtonArea";
        Clicked += Enter;
    }

    public override bool HasNews => told < NewsSeconds && AreaController.IsStarChestFull();

    protected override void OnCreate()
    {
        base.OnCreate();
        var (loader, game) = (AssetBundlesLoader.Instance, GameController.Instance!);
        loader.OnAssetBundleLoad += Look;
        game.OnSoftReset += Look;
        WhenDestroyed(() => loader.OnAssetBundleLoad -= Look);
        WhenDestroyed(() => game.OnSoftReset -= Look);
        Look();
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        if (AreaController.IsStarChestFull()) told += App.Clock.Delta;
        Look();
    }

    void Look(string bundle) => Look();

    // Updates the sign. It is hidden after the last fair, until a content bundle brings another one.
    void Look()
    {
        var next = AreaController.GetNextAreaData();
        int stars = GameController.Instance!.GetStars();
        if (shown == (next, stars)) return;
        if (shown.Item1 != next) told = 0;
        shown = (next, stars);
        Active = next != null;
        if (next == null) return;
        Bar.SetData(next.starNeeded, stars);
        Plate.Words.Key = next.Name;
        Reward.DestroyChildren();
        Reward.Add(new KitIcon(next.icon, RewardSide));
    }

    static void Enter()
    {
        if (AreaController.IsStarChestFull()) UIEpisodeUnlockPopup.Open();
        else UIMainController.Open<UIFairsPopup>();
    }
}
