namespace Hopreel.Common.Gifts;

/// <summary>
/// A window that hands gifts to the player while they play at the slot machine, without needing a tap. A box drops, bursts open and shows the gifts, which
/// then fly to their counters. Once they are visible, a tap makes them fly at once.
/// </summary>
public sealed class UITresureFlyPopup : UIPopupWindow
{
    const float BoxY = -330,
        BoxScale = 1.5f,
        BoxWidth = 180,
        RimY = 180;
    const float InsideY = -160,
        AboveY = 260,
        Side = 190,
        RisingSeconds = .5f,
        ShownSeconds = 1,
        LaunchSeconds = .5f;

    /// <summary>The gifts shrink if they would be wider than this. A high bet can bring the gifts of several levels at once.</summary>
    const float MaxWidth = 1000;

    readonly SceneObject boxPlace = new("Box") { Y = BoxY, Scale = BoxScale };
    readonly ArcRow things = new(20) { Radius = 800 };
    readonly List<PendingReward> rewards = [];
    bool areGiftsVisible;

    /// <param name="look">The box, as in <see cref="GiftPack.box"/>.</param>
    /// <param name="owed">The gifts in the box. The save must already record that the player is owed them.</param>
    public void OpenPopup(string look, IEnumerable<PendingReward> owed)
    {
        FlyToCounters();
        rewards.AddRange(owed);
        foreach (var same in rewards.GroupBy(reward => reward.Goods!))
            things.Add(new GoodsIcon(same.Key, same.Sum(reward => reward.AmountLeft), Side));
        (things.Y, things.Scale, areGiftsVisible) = (InsideY, 0, false);
        boxPlace.DestroyChildren();
        var box = boxPlace.Add(GiftPack.CreateBox(look));
        box.Player.EventFired += OnBoxSignal;
        OpenPopup();
        AudioManager.PlayUISound("chestappear");
        UIAnimationAssistant.ShowSkeletalAnimationWithIndex(box, [new("fall"), new("open", callEnd), new("afteropening")], setupPoseflag: true);
    }

    public override void CloseWindow()
    {
        FlyToCounters();
        base.CloseWindow();
    }

    protected internal override void Layout()
    {
        // Ignores earlier taps, because they were probably meant for the slot machine's button, and the player would not see what is in the box.
        Add(new WindowBackdrop()).Tapped += () =>
        {
            if (areGiftsVisible)
                Leave();
        };
        Add(boxPlace, things);
        WindowAnimation = new UIFadeWindowAnimation(this, openSeconds: .2f, closeSeconds: .25f);
    }

    void OnBoxSignal(string signal)
    {
        if (signal == "land")
            boxPlace.Insert(0, Sparkle.Dust(BoxWidth));
        if (signal != "burst")
            return;
        boxPlace.Add(Sparkle.StarBurst(24)).Y = RimY;
        things.MoveYTo(AboveY, RisingSeconds).Ease(Ease.OutBack).OnComplete(() => areGiftsVisible = true);
        things.ScaleTo(Math.Min(1, MaxWidth / things.Width), RisingSeconds).Ease(Ease.OutBack);
    }

    void callEnd() => new Sequence(this).Wait(ShownSeconds).Call(Leave);

    void Leave() => CloseWindow(PopupCallbackType.None);

    void FlyToCounters()
    {
        foreach (var reward in rewards)
            UIAnimationAssistant.main.Fly(reward, things.Find(reward.Goods!.Name)!.WorldPosition, LaunchSeconds);
        rewards.Clear();
        things.DestroyChildren();
    }
}
