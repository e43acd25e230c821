using Hopreel.Common.Ui.Hud;

namespace Hopreel.Common.Gifts;

/// <summary>
/// Hands gifts to the player: a box falls, waits to be tapped, throws them out, and another tap lets them fly to their
/// counters. Without a box they are there at once. Whoever leaves early gets them all the same.
/// </summary>
public sealed class UIOpenGiftBoxPopup : UIPopupWindow
{
    /// <summary>What fits on the screen; more come in turns.</summary>
    const int MostAtOnce = 9, MostLines = 3;

    const float TitleY = 600, GridY = 120, TextY = -330, TextOverBoxY = 46, BoxY = -580, HintY = -690, HintWithoutBoxY = -460, MoreY = -830;
    const float Column = 300, Line = 235, RaisedByFreeLine = 60, GiftSide = 200, LoneGiftSide = 330, BoxScale = 1.35f, BoxWidth = 180, RimY = 180;

    /// <summary>Seconds: the box's fall before it asks to be opened, a gift's way to its place, the wait for the next gifts, and the end.</summary>
    const float InviteDelay = .4f, ThrowTime = .3f, NextDelay = 2, CloseDelay = .1f, DimSeconds = .2f;

    /// <summary>Seconds between one gift and the next as they leave the box, and in which each sets out for home.</summary>
    const float ThrowGap = .04f, LeavingTime = .8f;

    /// <summary>Of each gift, however many it counts: nine fly side by side.</summary>
    const int MostFlying = 6;

    const byte Darkness = 0xdc;

    /// <summary>
    /// Makes a button by which the player may get one more gift out of the box, told how it is given; null when there is none now. The ads bring it;
    /// without them, there never is one.
    /// </summary>
    public static readonly Brought<Func<Action, SceneObject?>> OfferMore = new(without: _ => null);

    /// <summary>
    /// Shows the player what a thing is that does not fly away like all else: it is his at once, and this comes when the rest is given. The season pass
    /// brings its own.
    /// </summary>
    public static readonly BroughtFor<Goods, Action> Celebrations = new();

    readonly Queue<PendingReward> waiting = [];
    readonly List<(PendingReward Reward, GoodsIcon Icon)> shown = [];
    readonly SceneObject light = new("Light") { Y = GridY, Active = false, Children = [Sparkle.Rays(1300)] };
    readonly SceneObject boxPlace = new("Box") { Y = BoxY, Scale = BoxScale }, table = new("Table") { Y = GridY };
    readonly SkeletalTitle title = new() { Y = TitleY };
    readonly Caption text = new("", Styles.Button) { Width = 860, Wrap = true };
    readonly Caption hint = new("", Styles.Gold) { Components = [new Inviting()] };
    SceneObject? more;
    Cover dusk = null!;
    Skeleton? box;
    Action? whenClosed;
    bool isTapped, hasBurst, offersMore, opensAtOnce;

    /// <summary>Gives a pack, in its box.</summary>
    /// <inheritdoc cref="Open"/>
    public static void Give(GiftPack pack, SkeletalTitle.TitleType titleType = SkeletalTitle.TitleType.Rewards, bool opensAtOnce = false) =>
        UIMainController.Window<UIOpenGiftBoxPopup>().Open(pack.Owe(), titleType, pack.box, textKey: pack.text, opensAtOnce: opensAtOnce);

    /// <param name="rewards">Are owed to the player by now.</param>
    /// <param name="look">As a pack names it; "" for no box.</param>
    /// <param name="textKey">Said below the gifts. Above a box there is room for it when these are three at most.</param>
    /// <param name="offersMore">Not to who has paid for it.</param>
    /// <param name="opensAtOnce">For a box that the player has just tapped.</param>
    public void Open(
        IEnumerable<PendingReward> rewards, SkeletalTitle.TitleType titleType, string look, Action? whenClosed = null, string textKey = "", bool offersMore = true,
        bool opensAtOnce = false)
    {
        // Whoever comes in between takes nothing from who was there.
        Finish();
        // What only a later build knows stays in the save until that one gives it.
        foreach (var reward in rewards.Where(reward => reward.Goods != null).OrderBy(reward => reward.Left))
        {
            if (Celebrations[reward.Goods!] is { } celebrate)
            {
                reward.LandAll();
                whenClosed += celebrate;
            }
            else waiting.Enqueue(reward);
        }
        (this.whenClosed, this.offersMore, this.opensAtOnce) = (whenClosed, offersMore, opensAtOnce);
        if (waiting.Count == 0 && whenClosed != null)
        {
            CloseWindow();
            return;
        }
        title.SetData(titleType);
        (text.Key, text.Active) = (textKey, false);
        (text.Y, hint.Y) = look == "" ? (TextY, HintWithoutBoxY) : (TextOverBoxY, HintY);
        boxPlace.DestroyChildren();
        box = look == "" ? null : boxPlace.Add(GiftPack.CreateBox(look));
        if (box != null) box.Player.Signalled += OnBoxSignal;
        // The counters stay for what will fly there.
        UIGameWindow.Instance?.HideHUD();
        OpenPopup();
        Dim(true);
        Run(Play());
    }

    public override void CloseWindow()
    {
        Finish();
        base.CloseWindow();
        UIGameWindow.Instance?.ShowHUD();
    }

    protected internal override void Layout()
    {
        // Words of the window behind do not mix with these.
        dusk = Add(new Cover { Colour = Styles.Dusk.WithAlpha(Darkness) });
        dusk.Tapped += () => isTapped = true;
        Add(light, boxPlace, table, title, text, hint);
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
            AudioManager.PlayUISound("chestappear");
            yield return Wait.Seconds(InviteDelay);
            if (!opensAtOnce) yield return Wait.For(Run(WaitForTap("GiftBox.Open")));
            yield return Wait.For(Run(OpenBox(box)));
        }
        title.RunTitleSkeletal();
        text.Active = true;
        while (waiting.Count > 0)
        {
            yield return Wait.For(Run(ThrowGifts()));
            if (offersMore && box != null && OfferMore.Value(GiveOneMore) is { } button) (more = Add(button)).Y = MoreY;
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
        hasBurst = false;
        box.Player.Play("open");
        box.Player.Queue("afteropening");
        yield return Wait.Until(() => hasBurst);
    }

    void OnBoxSignal(string signal)
    {
        if (signal == "land") boxPlace.Insert(0, Sparkle.Dust(BoxWidth));
        if (signal != "burst") return;
        hasBurst = true;
        boxPlace.Add(Sparkle.StarBurst(24)).Y = RimY;
    }

    // One after another out of the box, or out of the middle, to places of their own.
    IEnumerator<Wait> ThrowGifts()
    {
        // A box has its own.
        light.Active = box == null;
        Dim(true);
        AudioManager.PlayUISound("rewardshow");
        var start = box == null ? Vector2.Zero : new(0, BoxY + RimY * BoxScale - GridY);
        int count = Math.Min(waiting.Count, MostAtOnce);
        int columns = count <= 3 ? count : (int)MathF.Ceiling(MathF.Sqrt(count)), lines = (count + columns - 1) / columns;
        // Above whoever sits in the box.
        float raised = box == null ? 0 : (MostLines - lines) * RaisedByFreeLine;
        for (int i = 0; i < count; i++)
        {
            var reward = waiting.Dequeue();
            var icon = table.Add(new GoodsIcon(reward.Goods!, reward.Left, box == null && count == 1 ? LoneGiftSide : GiftSide) { LocalPosition = start });
            shown.Add((reward, icon));
            int line = i / columns, inLine = Math.Min(columns, count - line * columns);
            // Up and over, as things that are thrown.
            icon.MoveXTo((i % columns - (inLine - 1) / 2f) * Column, ThrowTime).Ease(Ease.Linear);
            icon.MoveYTo(((lines - 1) / 2f - line) * Line + raised, ThrowTime).Ease(Ease.OutBack);
            icon.ScaleFrom(.2f, ThrowTime).Ease(Ease.OutBack);
            yield return Wait.Seconds(ThrowGap);
        }
        yield return Wait.Seconds(ThrowTime);
        foreach (var (_, icon) in shown) icon.AddComponent(new Inviting());
    }

    // Something is still in the box; in another one if this was claimed as the act began.
    void GiveOneMore()
    {
        var pack = GiftPack.Of("AdsGifts");
        if (!IsWindowVisible())
        {
            Give(pack);
            return;
        }
        foreach (var reward in pack.Owe()) waiting.Enqueue(reward);
        isTapped = true;
    }

    void FlyHome()
    {
        if (shown.Count > 0) AudioManager.PlayUISound("TicketAdd");
        light.Active = false;
        more?.Destroy();
        more = null;
        // The counters behind are to be watched.
        Dim(false);
        foreach (var (reward, icon) in shown)
        {
            UIAnimationAssistant.main.Fly(reward, icon.WorldPosition, LeavingTime, MostFlying);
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
        while (waiting.TryDequeue(out var reward)) UIAnimationAssistant.main.Fly(reward, table.WorldPosition, LeavingTime, MostFlying);
        box?.Player.Play("disappear");
        title.Active = text.Active = hint.Active = false;
        Events.RaiseOnce(ref whenClosed);
    }
}
