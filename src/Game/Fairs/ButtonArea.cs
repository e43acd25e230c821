using Hopreel.Common.Ui.Map.Travel;

namespace Hopreel.Game.Fairs;

/// <summary>The way to the next fair among the goals on the map. When the stars for it are there, a tap leads to it.</summary>
public sealed class ButtonArea : GoalSign
{
    const float RewardSide = 124;

    /// <summary>Seconds for which an open road is news.</summary>
    const float Telling = 8;

    (AreaData?, int) shown;
    float told;

    public ButtonArea() : base("icons/stars", () => null)
    {
        Name = "ButtonArea";
        Clicked += Enter;
    }

    public override bool HasNews => told < Telling && AreaController.IsStarChestFull();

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

    // Behind the last fair there is none to go to, until a bundle brings one.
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
