namespace Hopreel.Game.Net;

/// <summary>A letter that opens and shows the gifts from the game server that no other feature has shown.</summary>
public sealed class UIPostPopup : UIPopupWindow
{
    const float LetterSide = 300,
        GoodsSide = 170,
        Gap = 24,
        AmountHeight = 40;

    const float OpenDelay = .45f,
        SecondsBetweenGifts = .12f;

    /// <summary>All pieces of one kind of gift start flying to their counter within this many seconds.</summary>
    const float LaunchSeconds = .6f;

    const int MaxGiftsPerRow = 4,
        MaxFlyingPieces = 6;

    readonly KitIcon letter = new("icons/mail", LetterSide);
    readonly Caption text = PopupPanel.Paragraph("Post.Text");
    readonly Column table = new();
    readonly List<PendingReward> rewards = [];

    /// <summary>Does nothing if there are no gifts left to show.</summary>
    public override void OpenWindow()
    {
        var (textKey, givers) = Grants.Instance.UnshownGiftsText;
        text.SetText(() => Language.Get(textKey, givers));
        rewards.AddRange(Grants.Instance.FetchAll());
        if (rewards.Count == 0)
            return;
        table.DestroyChildren();
        var gifts = rewards.GroupBy(reward => reward.Goods!).Select(kind => new GoodsIcon(kind.Key, kind.Sum(reward => reward.AmountLeft), GoodsSide));
        foreach (var row in gifts.Chunk(MaxGiftsPerRow))
            table.Add(new Row(Gap) { Padding = new(0, 0, 0, AmountHeight), Children = [.. row] });
        base.OpenWindow();
        Run(OpenLetter());
    }

    /// <summary>The player gets all gifts, however they close the window.</summary>
    public override void CloseWindow()
    {
        base.CloseWindow();
        foreach (var reward in rewards)
            UIAnimationAssistant.main.Fly(reward, table.Find(reward.Goods!.Name)?.WorldPosition ?? default, LaunchSeconds, MaxFlyingPieces);
        rewards.Clear();
    }

    protected internal override void Layout() =>
        Show(
            new PopupPanel("Post.Title")
            {
                Children =
                [
                    letter,
                    text,
                    table,
                    new KitButton(ButtonColour.Green, "Post.Take", 420) { WhenClicked = () => CloseWindow(PopupCallbackType.Accepted) },
                ],
            }
        );

    IEnumerator<Wait> OpenLetter()
    {
        letter.Picture = App.Art.Get("icons/mail");
        var gifts = table.GetAllInChildren<GoodsIcon>();
        foreach (var goods in gifts)
            goods.Scale = 0;
        letter.Shake(12, OpenDelay);
        yield return Wait.Seconds(OpenDelay);
        letter.Picture = App.Art.Get("icons/mail-open");
        letter.Add(Sparkle.StarBurst());
        AudioManager.PlayUISound("rewardshow");
        foreach (var goods in gifts)
        {
            goods.ScaleTo(1, .3f).Ease(Ease.OutBack);
            yield return Wait.Seconds(SecondsBetweenGifts);
        }
    }
}
