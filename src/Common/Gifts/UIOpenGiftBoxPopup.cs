using Hopreel.Common.Ui.Hud;

namespace Hopreel.Common.Gifts;

/// <summary>
/// The window that hands gifts to the player. A box drops, opens with a tap and throws the gifts out. With the next tap, the gifts fly to their counters.
/// Without a box, the gifts are shown at once. A player who closes the window early still gets all gifts.
/// </summary>
public sealed class UIOpenGiftBoxPopup : UIPopupWindow
{
    /// <summary>How many gifts fit on the screen. Further gifts follow in another round.</summary>
    const int MaxGiftsAtOnce = 9;

    /// <summary>How many lines of gifts fit on the screen.</summary>
    const int MaxLines = 3;

    const float TitleY = 600,
        GridY = 120,
        TextY = -330,
        TextOverBoxY = 46,
        BoxY = -580,
        HintY = -690,
        HintWithoutBoxY = -460,
        ExtraGiftButtonY = -830;
    const float ColumnWidth = 300,
        LineHeight = 235,
        RaisedByFreeLine = 60,
        GiftSide = 200,
        LoneGiftSide = 330,
        BoxScale = 1.35f,
        BoxWidth = 180,
        RimY = 180;

    /// <summary>Seconds from the start of the box's fall until the player may open the box.</summary>
    const float InviteDelay = .4f;

    /// <summary>Seconds between two gifts that leave the box.</summary>
    const float ThrowGap = .04f;

    /// <summary>Seconds that a gift takes from the box to its place on the screen.</summary>
    const float ThrowTime = .3f;

    /// <summary>Seconds within which all icons of a gift start towards their counter.</summary>
    const float LaunchSeconds = .8f;

    /// <summary>Seconds between two rounds of gifts.</summary>
    const float NextDelay = 2;

    /// <summary>Seconds between the last round of gifts and the closing of the window.</summary>
    const float CloseDelay = .1f;

    /// <summary>Seconds in which the dark background appears or disappears.</summary>
    const float DimSeconds = .2f;

    /// <summary>
    /// The maximum number of icons that fly to the counter for one gift, whatever its amount. It is low because up to nine gifts fly at the same time.
    /// </summary>
    const int MaxFlyingPieces = 6;

    const byte Darkness = 0xdc;

    /// <summary>
    /// Creates a button that offers the player one more gift from the box. The button must call the argument to give that gift. Returns null if there is no
    /// such offer now. Supplied by the ads feature; without that feature, there is never a button.
    /// </summary>
    public static readonly Supplied<Func<Action, SceneObject?>> CreateExtraGiftButton = new(fallback: _ => null);

    /// <summary>
    /// Opens a separate window for goods that do not fly to a counter. The player gets such goods at once, and their window opens when the other gifts have
    /// been given. The season pass supplies such a window.
    /// </summary>
    public static readonly SuppliedPerKey<Goods, Action> SeparateWindows = new();

    // Gifts of the same kind are shown as one, such as the coins of a clan's prize and of a member's.
    readonly Queue<IGrouping<Goods, PendingReward>> waiting = [];
    readonly List<(IGrouping<Goods, PendingReward> Rewards, GoodsIcon Icon)> shown = [];
    readonly SceneObject light = new("Light")
    {
        Y = GridY,
        Active = false,
        Children = [Sparkle.Rays(1300)],
    };
    readonly SceneObject boxPlace = new("Box") { Y = BoxY, Scale = BoxScale },
        table = new("Table") { Y = GridY };
    readonly SkeletalTitle title = new() { Y = TitleY };
    readonly Caption text = new("", Styles.Button) { Width = 860, Wrap = true };
    readonly Caption hint = new("", Styles.Gold) { Components = [new Pulsing()] };
    SceneObject? extraGiftButton;
    ScreenOverlay background = null!;
    Skeleton? box;
    Action? whenClosed;
    bool isTapped,
        hasBurst,
        offersExtraGift,
        opensAtOnce;

    /// <summary>Gives the player a pack of gifts and opens the window with the pack's box.</summary>
    /// <inheritdoc cref="Open"/>
    public static void Give(GiftPack pack, SkeletalTitle.TitleType titleType = SkeletalTitle.TitleType.Rewards, bool opensAtOnce = false) =>
        UIMainController.Window<UIOpenGiftBoxPopup>().Open(pack.RecordAsPending(), titleType, pack.box, textKey: pack.text, opensAtOnce: opensAtOnce);

    /// <param name="rewards">The gifts. The save must already record that the player is owed them.</param>
    /// <param name="look">The box, as in <see cref="GiftPack.box"/>; empty for none.</param>
    /// <param name="textKey">Key of a text below the gifts. If there is a box, the text fits only with three gifts or fewer.</param>
    /// <param name="offersExtraGift">Whether the player may be offered one more gift. False for gifts that may have cost money.</param>
    /// <param name="opensAtOnce">Whether the box opens without a tap. True if the player has just tapped the same box elsewhere.</param>
    public void Open(
        IEnumerable<PendingReward> rewards,
        SkeletalTitle.TitleType titleType,
        string look,
        Action? whenClosed = null,
        string textKey = "",
        bool offersExtraGift = true,
        bool opensAtOnce = false
    )
    {
        // If the window is still showing earlier gifts, the player gets those first.
        Finish();
        // Leaves out goods that only a later build knows. They stay in the save until that build gives them. Also leaves out the gifts of a save that another
        // one has replaced, because the player does not get them.
        foreach (var kind in rewards.Where(reward => reward.Goods != null && reward.IsOwed).GroupBy(reward => reward.Goods!).OrderBy(GetAmount))
        {
            if (SeparateWindows[kind.Key] is { } celebrate)
            {
                foreach (var reward in kind)
                    reward.GiveAll();
                whenClosed += celebrate;
            }
            else
                waiting.Enqueue(kind);
        }
        (this.whenClosed, this.offersExtraGift, this.opensAtOnce) = (whenClosed, offersExtraGift, opensAtOnce);
        if (waiting.Count == 0)
        {
            CloseWindow();
            return;
        }
        title.SetData(titleType);
        (text.Key, text.Active) = (textKey, false);
        (text.Y, hint.Y) = look == "" ? (TextY, HintWithoutBoxY) : (TextOverBoxY, HintY);
        boxPlace.DestroyChildren();
        box = look == "" ? null : boxPlace.Add(GiftPack.CreateBox(look));
        if (box != null)
            box.Player.EventFired += OnBoxSignal;
        // Hides the HUD except for its counters, because the gifts will fly to them.
        UIGameWindow.Instance?.HideHUD();
        // The backdrop fades in with the whole window. If it also faded in by itself, it would darken the map too late after another window has closed.
        if (IsWindowCompletelyClosed())
            background.Opacity = 1;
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
        // Dark enough to hide the texts of the window behind.
        background = Add(new WindowBackdrop { Colour = Styles.Backdrop.WithAlpha(Darkness) });
        background.Tapped += () => isTapped = true;
        Add(light, boxPlace, table, title, text, hint);
        WindowAnimation = new UIFadeWindowAnimation(this, openSeconds: .2f, closeSeconds: .25f);
    }

    static int GetAmount(IEnumerable<PendingReward> rewards) => rewards.Sum(reward => reward.AmountLeft);

    static void Fly(IEnumerable<PendingReward> rewards, Vector2 from)
    {
        foreach (var reward in rewards)
            UIAnimationAssistant.main.Fly(reward, from, LaunchSeconds, MaxFlyingPieces);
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
            if (!opensAtOnce)
                yield return Wait.For(Run(WaitForTap("GiftBox.Open")));
            yield return Wait.For(Run(OpenBox(box)));
        }
        while (waiting.Count > 0)
        {
            foreach (var part in (SceneObject[])[light, title])
            {
                part.KillTweens();
                part.Opacity = 1;
            }
            title.RunTitleSkeletal();
            text.Active = true;
            yield return Wait.For(Run(ThrowGifts()));
            if (offersExtraGift && box != null && CreateExtraGiftButton.Value(GiveExtraGift) is { } button)
                (extraGiftButton = Add(button)).Y = ExtraGiftButtonY;
            yield return Wait.For(Run(WaitForTap("GiftBox.Claim")));
            FlyToCounters();
            if (waiting.Count > 0)
                yield return Wait.Seconds(NextDelay);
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
        if (signal == "land")
            boxPlace.Insert(0, Sparkle.Dust(BoxWidth));
        if (signal != "burst")
            return;
        hasBurst = true;
        boxPlace.Add(Sparkle.StarBurst(24)).Y = RimY;
    }

    // The gifts fly one after another from the box to their places on the screen. Without a box they start from the centre.
    IEnumerator<Wait> ThrowGifts()
    {
        // Shows this light only if there is no box, because the box has its own.
        light.Active = box == null;
        Dim(true);
        AudioManager.PlayUISound("rewardshow");
        var start = box == null ? Vector2.Zero : new(0, BoxY + RimY * BoxScale - GridY);
        int count = Math.Min(waiting.Count, MaxGiftsAtOnce);
        int columns = count <= 3 ? count : (int)MathF.Ceiling(MathF.Sqrt(count)),
            lines = (count + columns - 1) / columns;
        // Fewer lines are placed higher, so that they do not cover the rabbit in the box.
        float raised = box == null ? 0 : (MaxLines - lines) * RaisedByFreeLine;
        for (int i = 0; i < count; i++)
        {
            var kind = waiting.Dequeue();
            var icon = table.Add(new GoodsIcon(kind.Key, GetAmount(kind), box == null && count == 1 ? LoneGiftSide : GiftSide) { LocalPosition = start });
            shown.Add((kind, icon));
            int line = i / columns,
                inLine = Math.Min(columns, count - line * columns);
            // Different easing for x and y makes the gift fly in an arc.
            icon.MoveXTo((i % columns - (inLine - 1) / 2f) * ColumnWidth, ThrowTime).Ease(Ease.Linear);
            icon.MoveYTo(((lines - 1) / 2f - line) * LineHeight + raised, ThrowTime).Ease(Ease.OutBack);
            icon.ScaleFrom(.2f, ThrowTime).Ease(Ease.OutBack);
            yield return Wait.Seconds(ThrowGap);
        }
        yield return Wait.Seconds(ThrowTime);
        foreach (var (_, icon) in shown)
            icon.AddComponent(new Pulsing());
    }

    // Adds one more gift to this box when the player has watched an act, which is a short show in place of an ad. If the player has claimed the other gifts
    // just as the act began, this window has closed, and the gift comes in a new box.
    void GiveExtraGift()
    {
        var pack = GiftPack.Of("AdsGifts");
        if (!IsWindowVisible())
        {
            Give(pack);
            return;
        }
        foreach (var kind in pack.RecordAsPending().GroupBy(reward => reward.Goods!))
            waiting.Enqueue(kind);
        (text.Key, text.Active, isTapped) = (pack.text, false, true);
    }

    void FlyToCounters()
    {
        if (shown.Count > 0)
            AudioManager.PlayUISound("TicketAdd");
        text.Active = false;
        light.FadeTo(0, DimSeconds);
        title.FadeTo(0, DimSeconds);
        extraGiftButton?.Destroy();
        extraGiftButton = null;
        // Clears the dark background, so that the player sees the counters behind the window.
        Dim(false);
        foreach (var (rewards, icon) in shown)
        {
            Fly(rewards, icon.WorldPosition);
            icon.Destroy();
        }
        shown.Clear();
    }

    void Dim(bool dark)
    {
        background.KillTweens();
        background.FadeTo(dark ? 1 : 0, DimSeconds);
    }

    void Finish()
    {
        StopRoutines();
        FlyToCounters();
        while (waiting.TryDequeue(out var rewards))
            Fly(rewards, table.WorldPosition);
        box?.Player.Play("disappear");
        hint.Active = false;
        Events.RaiseOnce(ref whenClosed);
    }
}
