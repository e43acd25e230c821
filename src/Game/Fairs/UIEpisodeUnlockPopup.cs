using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Map;
using Hopreel.Common.Ui.Map.Travel;
using Hopreel.Game.Slot.Machine;

namespace Hopreel.Game.Fairs;

/// <summary>
/// Celebrates the opening of the next fair (the game's next map), with a picture of the fair, its
/// name and a train. When the window closes, for whatever reason, the player travels to the new fair.
/// </summary>
public sealed class UIEpisodeUnlockPopup : UIPopupWindow
{
    const float PictureWidth = 900,
        PictureHeight = 860,
        PictureY = 70,
        Edge = 13,
        Corners = 36;

    /// <summary>Scale of the fair in the picture. Together with <see cref="SceneY"/>, it lets the train pass in front of the booth.</summary>
    const float SceneScale = .88f;

    const float SceneY = -230;

    const float TitleY = 600,
        ButtonY = -560,
        NewsY = -420,
        NewsSide = 112,
        RailY = -PictureHeight / 2 + 40,
        TrainScale = .66f,
        TrainStartDistance = 1300,
        TrainStopX = 300;

    /// <summary>Seconds from the opening of the window until the title appears.</summary>
    const float TitleDelay = 1.2f;

    /// <summary>Seconds from the title until the train has arrived and the button appears.</summary>
    const float ButtonDelay = 1.6f;

    /// <summary>
    /// Seconds from the player's arrival at the new fair until its chest opens. So short that the chest comes before a tooltip on the map, whose delay
    /// begins when this window closes.
    /// </summary>
    const float LookSeconds = .4f;

    readonly SceneObject view = new("View")
    {
        Anchor = Anchor.Fill,
        Width = -2 * Edge,
        Height = -2 * Edge,
        ClipRadius = Corners,
    };
    readonly SceneObject light = new("Light") { Y = PictureY, Children = [Sparkle.Rays(1700)] };
    readonly SkeletalTitle title = new() { Y = TitleY };
    readonly KitButton button = new(ButtonColour.Orange, "Fair.Go", 520) { Y = ButtonY };
    readonly Row news = new(16) { Y = NewsY };
    SceneObject picture = null!;
    Action? callback;

    /// <summary>Opens the next fair, if the player has enough stars.</summary>
    public static void Open()
    {
        var popup = UIMainController.Window<UIEpisodeUnlockPopup>();
        if (popup.IsWindowVisible() || !AreaController.IsStarChestFull())
            return;
        var area = AreaController.GetNextAreaData()!;
        // The opened fair and the pending rewards of its chest get into the same save, so the player cannot have one without the other.
        AreaController.OpenNext();
        var chest = area.chest == "" ? new() : GiftPack.Of(area.chest);
        var gifts = chest.RecordAsPending();
        popup.SetData(area);
        popup.SetCallback(() => AreaController.Travel(area, () => InvokeHelper.Invoke(OpenChest, UIGameWindow.WaitUntilMayShowReward(LookSeconds))));
        popup.OpenPopup();
        StorageController.Instance.SaveAll();

        void OpenChest()
        {
            if (gifts.Count > 0)
                UIMainController.Window<UIOpenGiftBoxPopup>().Open(gifts, SkeletalTitle.TitleType.Rewards, chest.box);
        }
    }

    public void SetData(AreaData area)
    {
        view.DestroyChildren();
        view.Add(new Fairground(area.Layers) { Scale = SceneScale, Y = SceneY }).Find(AreaData.Booth)?.Add(MapScene.Sign());
        title.SetData(Language.Get(area.Name), "win");
        // Tells the player here about a new slot machine, because the sign at the booth is easily overlooked on arrival.
        news.DestroyChildren();
        if (SlotMachines.FindMachineOpeningAt(AreaController.OpenFairs.Count()) is { } machine)
            news.Add(new KitIcon(machine.icon, NewsSide), new Caption("Fair.Machine", Styles.Gold));
    }

    /// <summary>Sets a callback that is called once, when the window closes.</summary>
    public void SetCallback(Action whenClosed) => callback = whenClosed;

    public override void OpenWindow()
    {
        UIGameWindow.Instance?.HideHUDElements();
        base.OpenWindow();
        news.Active = button.Active = false;
        picture.ScaleFrom(0, .6f).Ease(Ease.OutBack);
        Run(Celebrate());
    }

    public override void CloseWindow()
    {
        StopRoutines();
        title.Active = false;
        base.CloseWindow();
        UIGameWindow.Instance?.ShowHUD();
        Events.RaiseOnce(ref callback);
    }

    protected internal override void Layout()
    {
        button.Clicked += CloseWindow;
        picture = new SceneObject("Picture")
        {
            Y = PictureY,
            Width = PictureWidth,
            Height = PictureHeight,
            Children = [view, new Image("pass/frame") { Anchor = Anchor.Fill }],
        };
        Add(new WindowBackdrop(), light, picture, title, news, button);
        WindowAnimation = new UIFadeWindowAnimation(this, openSeconds: .2f, closeSeconds: .2f);
    }

    IEnumerator<Wait> Celebrate()
    {
        AudioManager.PlayUISound("buttonlevelup");
        yield return Wait.Seconds(TitleDelay);
        AudioManager.PlayUISound("firework");
        title.RunTitleSkeletal(sound: null);
        Add(Sparkle.ConfettiRain());
        AddTrain();
        Appear(news);
        yield return Wait.Seconds(ButtonDelay);
        Appear(button);
    }

    static void Appear(SceneObject thing)
    {
        thing.Active = true;
        thing.ScaleFrom(0, .35f).Ease(Ease.OutBack);
    }

    void AddTrain()
    {
        var train = new Train
        {
            X = -TrainStartDistance,
            Y = RailY,
            Scale = TrainScale,
        };
        train.AddWagon(new Skeleton("bear", "wave") { Y = 110, Scale = .62f });
        train.AddWagon(new RabbitInHat { Y = 150, Scale = .6f });
        view.Add(new Image("acts/track") { Y = RailY - 4, Scale = TrainScale }, train);
        train.MoveXTo(TrainStopX, ButtonDelay).Ease(Ease.OutCubic);
        AudioManager.PlayUISound("train");
    }
}
