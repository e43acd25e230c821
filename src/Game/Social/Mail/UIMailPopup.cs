/*
 * Fills one reused window with a letter and pays out its gifts. Open sends off any gifts left from
 * the letter before, stores the new ones in the rewards list, builds the page from them and starts
 * the opening animation. The list and the icons in the table run in the same order, and
 * LaunchGifts relies on that to pair them. The button and CloseWindow both lead to LaunchGifts,
 * which empties the list, so that whichever comes second has nothing left to send.
 */
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Mail;

/// <summary>Shows a letter. Its writer looks out of the stamp, and the gifts that came with it fly to their counters.</summary>
public sealed class UIMailPopup : UIPopupWindow
{
    const float StampSide = 230,
        GreetingWidth = 480,
        HandHeight = 110,
        GoodsSide = 150,
        GoodsGap = 36,
        WatermarkY = 330;

    /// <summary>Of each kind of gift, at most this many pieces fly, one after another.</summary>
    const int MaxFlyingPieces = 10;

    /// <summary>
    /// The first two values set the pace of the flights in LaunchGifts and also the wait in
    /// TakeAndClose, so the window stays until the last piece has landed. CloseDelay adds a short
    /// pause after that.
    /// </summary>
    const float SecondsBetweenPieces = .1f,
        FlightSeconds = 1,
        CloseDelay = .1f,
        PostmarkDelay = .5f,
        SecondsBetweenGifts = .12f;

    readonly Image portrait = new("mail/bear")
    {
        Width = StampSide * .72f,
        Height = StampSide * .72f,
        Y = 6,
    };
    readonly Stamp postmark = new("mail/postmark")
    {
        X = -96,
        Y = -74,
        Rotation = -14,
    };
    readonly Label greeting = new()
    {
        Width = GreetingWidth,
        Height = 120,
        Wrap = true,
        Align = Anchor.Left,
    };
    readonly Label text = new()
    {
        Width = PopupPanel.ContentWidth,
        Wrap = true,
        LineSpacing = 1.16f,
        Align = Anchor.TopLeft,
    };
    readonly Image hand = new("mail/bear-hand") { Height = HandHeight, KeepAspect = true };
    readonly Label writer = new() { Height = 60 };
    readonly Row table = new(GoodsGap) { Padding = new(0, 10, 0, 44) };
    readonly KitButton take = new(ButtonColour.Green, "Post.Take", 420);
    /// <summary>
    /// Gifts that are on show but have not been sent off. Entry i belongs to icon i of the table,
    /// so both must be filled together.
    /// </summary>
    readonly List<PendingReward> rewards = [];

    /// <param name="gifts">The letter's gifts. The save must already contain them as owed to the player.</param>
    public static void Open(MailInfo letter, IEnumerable<PendingReward> gifts)
    {
        var window = UIMainController.Window<UIMailPopup>();
        // If another letter is still open, the player gets its gifts now. The window's routines are stopped, because they could close the new letter.
        window.LaunchGifts();
        window.StopRoutines();
        // Gifts without goods or with nothing left are dropped here. The later code counts on this
        // when it reads Goods without a null check and expects at least one piece for each gift.
        window.rewards.AddRange(gifts.Where(gift => gift is { Goods: not null, AmountLeft: > 0 }));
        // Needs the filled list, because the icons and the word on the button depend on it. The
        // animation started below then works on these icons.
        window.Show(letter);
        window.OpenWindow();
        window.Run(window.StampAndShowGifts());
    }

    /// <summary>The player gets all gifts, however they close the window.</summary>
    public override void CloseWindow()
    {
        // After a tap on the button the list is already empty, so the call below sends nothing
        // twice.
        base.CloseWindow();
        LaunchGifts();
    }

    protected internal override void Layout()
    {
        // Players can tap the stamp to postmark it themselves.
        var stamp = new Button("mail/stamp")
        {
            Name = "Stamp",
            Width = StampSide,
            Height = StampSide,
            Rotation = 5,
            Silent = true,
            Children = [portrait, postmark],
        };
        stamp.Clicked += () =>
        {
            postmark.Rotation = App.Random.Range(-40, 20);
            postmark.ComeDown();
        };
        var panel = new PopupPanel
        {
            Gap = 20,
            Padding = new(80, 84, 80, 76),
            Children =
            [
                new Row(30) { Children = [greeting, stamp] },
                text,
                new Row(24)
                {
                    Width = PopupPanel.ContentWidth,
                    Align = Anchor.Right,
                    Children = [hand, writer],
                },
                table,
                take,
            ],
        };
        panel.Ribbon.Active = false;
        panel.Frame.Insert(
            1,
            new Image("mail/paper") { Anchor = Anchor.Fill, Children = [new Image("mail/watermark") { Anchor = Anchor.Bottom, Y = WatermarkY }] }
        );
        Show(panel);
        take.Clicked += () => Run(TakeAndClose());
    }

    /// <summary>
    /// Fills the page from the letter and the rewards list. The writer's key selects the pictures
    /// and the name: "bear" leads to "mail/bear", "mail/bear-hand" and "Mails.Writer.bear".
    /// </summary>
    void Show(MailInfo letter)
    {
        var by = letter.Writer;
        var ink = new TextStyle(38)
        {
            Colour = by.ink,
            Weight = by.weight,
            Slant = by.slant,
        };
        // Nothing may remain of the nickname after sanitizing. The greeting then uses a text
        // without a name.
        string name = KitName.Sanitize(OwnProfile.Instance.Profile.nick);
        portrait.Picture = App.Art.Get($"mail/{letter.writer}");
        hand.Picture = App.Art.Get($"mail/{letter.writer}-hand");
        greeting.Style = ink with { Size = 50 };
        greeting.Text = name == "" ? Language.Get("Mails.DearGuest") : Language.Get("Mails.Dear", name);
        text.Style = ink;
        text.Text = Language.Get(letter.TextKey);
        writer.Style = ink with { Size = 42 };
        writer.Text = Language.Get($"Mails.Writer.{letter.writer}");
        take.Word.Key = rewards.Count > 0 ? "Post.Take" : "LateRewards.Thanks";
        // TakeAndClose has switched the button off if the window was used before.
        take.Interactable = true;
        table.DestroyChildren();
        foreach (var reward in rewards)
        {
            var icon = table.Add(new GoodsIcon(reward.Goods!, reward.AmountLeft, GoodsSide));
            // The count includes the icon just added, so the plus signs begin with the second
            // gift. Each is shifted 18 to the left, half of the gap of 36.
            if (table.Children.Count > 1)
                icon.Add(new Label("+", Styles.Gold with { Size = 44 }) { Anchor = Anchor.Left, X = -GoodsGap / 2 });
        }
        table.Active = rewards.Count > 0;
    }

    // The letter is postmarked a moment after it has opened, and the gifts follow.
    IEnumerator<Wait> StampAndShowGifts()
    {
        AudioManager.PlayUISound("message");
        postmark.Active = false;
        // The icons start at size zero and grow one by one after the postmark. With three gifts
        // they start at 0.5, 0.62 and 0.74 seconds, and the last is full size at 1.04. The loop
        // below walks the table across waits, so Open stops this routine before the icons are
        // replaced.
        foreach (var goods in table.Children)
            goods.Scale = 0;
        yield return Wait.Seconds(PostmarkDelay);
        postmark.ComeDown();
        foreach (var goods in table.Children)
        {
            goods.ScaleTo(1, .3f).Ease(Ease.OutBack);
            yield return Wait.Seconds(SecondsBetweenGifts);
        }
    }

    IEnumerator<Wait> TakeAndClose()
    {
        // Every tap starts a new routine, so a second one ends here while the first is still
        // waiting.
        if (!take.Interactable)
            yield break;
        take.Interactable = false;
        // Must be counted before LaunchGifts empties the list. Without gifts the result is 0, and
        // the window closes at once.
        int most = rewards.Select(CountFlying).DefaultIfEmpty().Max();
        LaunchGifts();
        // The gift with the most pieces decides. Ten pieces take 9 × 0.1 + 1 + 0.1 = 2 seconds, a
        // single one 1.1.
        if (most > 0)
            yield return Wait.Seconds((most - 1) * SecondsBetweenPieces + FlightSeconds + CloseDelay);
        CloseWindow(PopupCallbackType.Accepted);
    }

    /// <summary>
    /// Timed goods fly as one piece, whatever their amount. Of others, 3 fly as 3 pieces, and 50 as
    /// 10.
    /// </summary>
    static int CountFlying(PendingReward reward) => reward.Goods!.IsTimed ? 1 : Math.Min(reward.AmountLeft, MaxFlyingPieces);

    void LaunchGifts()
    {
        foreach (var (reward, icon) in rewards.Zip(table.Children))
        {
            int count = CountFlying(reward);
            UIAnimationAssistant.main.Fly(
                reward,
                icon.WorldPosition,
                Flight.Of(reward.Goods!, reward.AmountLeft) with
                {
                    MinAmountToSplit = 0,
                    MaxPieces = count,
                    Gap = SecondsBetweenPieces,
                    RiseSeconds = 0,
                    FlightSeconds = FlightSeconds,
                }
            );
            // The number counts down while the pieces leave.
            var (goods, number) = (reward.Goods!, icon.GetInChildren<Caption>()!);
            // Runs as long as the pieces take to leave: 50 in ten pieces count down within one
            // second. The pace is even because the pieces leave at equal intervals. Below 1 the
            // text is empty, so no zero is left standing.
            Tweens
                .Count(reward.AmountLeft, 0, count * SecondsBetweenPieces, left => number.Text = left < 1 ? "" : goods.FormatAmount((int)left), number)
                .Ease(Ease.Linear);
        }
        // Keeps a later call from sending the same gifts again.
        rewards.Clear();
    }
}
