using Hopreel.Game.Ui.Rewards;

namespace Hopreel.Game.Rewards.Gifts;

/// <summary>
/// Hands gifts to the player: a box falls, waits to be tapped, throws them out, and another tap lets them fly to their
/// counters. Without a box they are there at once. Whoever leaves early gets them all the same.
/// </summary>
public sealed class UIOpenGiftBoxPopup : UIPopupWindow
{
    /// <summary>What fits on the screen; more come in turns.</summary>
    const int MostAtOnce = 9;

    const float BoxY = -560, BoxScale = 1.35f, TitleY = 560, GridY = 130, Gap = 300, HintY = -760;

    /// <summary>Seconds: the box's fall before it asks to be opened, a gift's way to its place, the wait for the next gifts, and the end.</summary>
    const float InviteDelay = .4f, ThrowTime = .3f, NextDelay = 2, CloseDelay = .1f, DimSeconds = .2f;

    readonly Queue<PendingReward> waiting = [];
    readonly List<(PendingReward Reward, GoodsIcon Icon)> shown = [];
    readonly SceneObject light = new("Light") { Y = GridY, Children = [Sparkle.Rays(1300)] };
    readonly SceneObject boxPlace = new("Box") { Y = BoxY, Scale = BoxScale }, table = new("Table") { Y = GridY };
    readonly SkeletalTitle title = new() { Y = TitleY };
    readonly Caption hint = new("", Styles.Gold) { Y = HintY, Components = [new Inviting()] };
    Cover dusk = null!;
    Skeleton? box;
    Action? whenClosed;
    bool isTapped;

    /// <summary>Gives a pack, in its box.</summary>
    public static void Give(GiftPack pack, SkeletalTitle.TitleType titleType = SkeletalTitle.TitleType.Rewards, Action? whenClosed = null) =>
        UIMainController.Window<UIOpenGiftBoxPopup>().Open(pack.Draw().Select(gift => gift.Owe()), titleType, pack.box, whenClosed);

    /// <param name="rewards">Are owed to the player by now.</param>
    /// <param name="look">As a pack names it; "" for no box.</param>
    public void Open(IEnumerable<PendingReward> rewards, SkeletalTitle.TitleType titleType, string look, Action? whenClosed = null)
    {
        // Whoever comes in between takes nothing from who was there.
        Finish();
        foreach (var reward in rewards.OrderBy(reward => reward.Left)) waiting.Enqueue(reward);
        this.whenClosed = whenClosed;
        title.SetData(titleType);
        boxPlace.DestroyChildren();
        box = look == "" ? null : boxPlace.Add(GiftPack.CreateBox(look));
        OpenPopup();
        Dim(true);
        Run(Play());
    }

    public override void CloseWindow()
    {
        Finish();
        base.CloseWindow();
    }

    protected internal override void Layout()
    {
        dusk = Add(new Cover { Colour = Styles.Dusk });
        dusk.Tapped += () => isTapped = true;
        Add(light, boxPlace, table, title, hint);
        WindowAnimation = new UIFadeWindowAnimation(this, openSeconds: .2f, closeSeconds: .25f);
    }

    IEnumerator<Wait> Play()
    {
        if (box != null)
        {
            box.Active = false;
            yield return Wait.Until(IsWindowCompletelyOpen);
            box.Active = true;
            box.Player.Play("fall");
            box.Player.Queue("idle");
            AudioManager.Instance?.PlayUISound("chestappear");
            yield return Wait.Seconds(InviteDelay);
            yield return Wait.For(Run(WaitForTap("GiftBox.Open")));
            yield return Wait.For(Run(OpenBox(box)));
        }
        title.RunTitleSkeletal();
        while (waiting.Count > 0)
        {
            ThrowGifts();
            yield return Wait.Seconds(ThrowTime);
            yield return Wait.For(Run(WaitForTap("GiftBox.Claim")));
            FlyHome();
            if (waiting.Count > 0) yield return Wait.Seconds(NextDelay);
        }
        yield return Wait.Seconds(CloseDelay);
        CloseWindow();
    }

    IEnumerator<Wait> WaitForTap(string hintKey)
    {
        (hint.Key, hint.Active, isTapped) = (hintKey, true, false);
        yield return Wait.Until(() => isTapped);
        hint.Active = false;
    }

    IEnumerator<Wait> OpenBox(Skeleton box)
    {
        bool hasBurst = false;
        box.Player.Signalled += signal => hasBurst |= signal == "burst";
        box.Player.Play("open");
        box.Player.Queue("afteropening");
        AudioManager.Instance?.PlayUISound("giftopen");
        yield return Wait.Until(() => hasBurst);
        boxPlace.Add(Sparkle.StarBurst(24)).Y = 180;
    }

    // Out of the box, or out of the middle, to a place of its own.
    void ThrowGifts()
    {
        light.Active = true;
        Dim(true);
        AudioManager.Instance?.PlayUISound("rewardshow");
        int count = Math.Min(waiting.Count, MostAtOnce), columns = (int)MathF.Ceiling(MathF.Sqrt(count)), rows = (count + columns - 1) / columns;
        for (int i = 0; i < count; i++)
        {
            var reward = waiting.Dequeue();
            var icon = table.Add(new GoodsIcon(reward.Goods!, reward.Left, side: 210));
            int row = i / columns, inRow = Math.Min(columns, count - row * columns);
            var place = new Vector2(i % columns - (inRow - 1) / 2f, (rows - 1) / 2f - row) * Gap;
            icon.WorldPosition = box == null ? table.WorldPosition : boxPlace.WorldPosition + new Vector2(0, 2);
            icon.Scale = .2f;
            icon.MoveTo(place.X, place.Y, ThrowTime).Ease(Ease.OutCubic);
            icon.ScaleTo(1, ThrowTime).Ease(Ease.OutBack);
            shown.Add((reward, icon));
        }
    }

    void FlyHome()
    {
        light.Active = false;
        // The counters behind are to be watched.
        Dim(false);
        foreach (var (reward, icon) in shown)
        {
            UIAnimationAssistant.main.Fly(reward, icon.WorldPosition);
            icon.Destroy();
        }
        shown.Clear();
    }

    void Dim(bool dark)
    {
        dusk.KillTweens();
        dusk.FadeTo(dark ? 1 : 0, DimSeconds);
    }

    void Finish()
    {
        StopRoutines();
        FlyHome();
        while (waiting.TryDequeue(out var reward)) UIAnimationAssistant.main.Fly(reward, table.WorldPosition);
        box?.Player.Play("disappear");
        title.Active = hint.Active = false;
        Events.RaiseOnce(ref whenClosed);
    }
}
