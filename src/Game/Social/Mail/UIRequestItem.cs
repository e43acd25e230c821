/*
 * Turns a RequestInfo into a row of the inbox. Show chooses the picture, the texts and the buttons
 * from the request's type, sender, letter and pack. A tap on any of the buttons hands the request
 * and the row to the UIInboxPopup around it, and OnUpdate keeps the buttons disabled while the
 * request cannot be taken.
 */
using Hopreel.Common.Gifts;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Mail;

/// <summary>A row of the inbox: the sender, the content, and a button to take it, answer it or open it.</summary>
public sealed class UIRequestItem : KitRow, IView<RequestInfo>
{
    const float RowHeight = 136,
        PictureSide = 96,
        MarkSide = 56,
        WordsWidth = 326,
        MaxAboutHeight = 66,
        ButtonWidth = 196;

    readonly PlayerButton face = new(PictureSide);
    readonly KitIcon mark =
            new("icons/heart", MarkSide)
            {
                Anchor = Anchor.BottomRight,
                X = -14,
                Y = 4,
            },
        picture = new("icons/heart", PictureSide);
    readonly KitName name = new(WordsWidth, Styles.Body with { Size = 36 });
    readonly Label about = new("", Styles.Small with { Size = 27 })
    {
        Width = WordsWidth,
        Wrap = true,
        Align = Anchor.TopLeft,
    };
    readonly KitSmallButton take = new(ButtonColour.Green, "Inbox.Take", ButtonWidth),
        answer = new(ButtonColour.Blue, "Inbox.Send", ButtonWidth);
    readonly KitSmallButton read = new(ButtonColour.Orange, "Inbox.Read", ButtonWidth),
        befriend = new(ButtonColour.Blue, "Inbox.MeToo", ButtonWidth);
    /// <summary>
    /// Null until the first call of Show, which must come before a tap, because the click handler
    /// passes this on.
    /// </summary>
    RequestInfo? shown;

    public UIRequestItem()
        : base(PopupPanel.ContentWidth, RowHeight)
    {
        Gap = 18;
        face.Add(mark);
        Add(face, picture, new Column(-2) { Children = [name, about] }, new Spacer(), take, answer, befriend, read);
        // The popup is looked up at the tap, since the row has no parent yet while it is being
        // constructed.
        foreach (var button in (Button[])[take, answer, befriend, read])
            button.Clicked += () => GetInParents<UIInboxPopup>()!.Take(shown!, this);
    }

    /// <summary>
    /// Sets the state of all four buttons anew, so a row can show one request after another.
    /// </summary>
    public void Show(RequestInfo data)
    {
        shown = data;
        Name = $"{data.Type}";
        // Set first, because the mark and the answer button below depend on it.
        befriend.Active = data.Type == RequestInfo.RequestType.Friendship;
        face.Active = data.Sender != null;
        picture.Active = data.Sender == null;
        // Without a sender, the picture is that of the letter's writer or, without a letter, the
        // icon of the first gift. The pack must then contain at least one gift.
        if (data.Sender is { } sender)
            face.Show(sender);
        else
            picture.Picture = App.Art.Get(data.Letter is { } letter ? $"mail/{letter.writer}" : Gifts(data)[0].Goods.Icon);
        // Friendship is tested first, so it gets its own icon even if it counts as a request.
        mark.Picture = App.Art.Get(
            befriend.Active ? "icons/friends"
            : data.IsRequest ? "icons/heart-broken"
            : "icons/heart"
        );
        (answer.Active, read.Active) = (data.IsRequest && !befriend.Active, !data.HasNoLetter);
        take.Active = data.HasNoLetter && !data.IsRequest;
        name.Show(data.Sender?.DisplayName ?? Language.Get(data.Letter is { } written ? $"Mails.Writer.{written.writer}" : "Inbox.Kept"));
        // Undoes the smaller height that a short text may have left here, before the new text is
        // measured.
        about.Height = MaxAboutHeight;
        // The order matters: a request with a letter, or one outside the save, is described by its
        // type even if it has a pack. In the last case amounts are multiplied, so a gift of 2 in a
        // request with a count of 3 is shown as 6.
        about.Text = data switch
        {
            { IsInSave: false } or { HasNoLetter: false } => Language.Get($"Inbox.{data.Type}"),
            { Pack: RequestsManager.LifePack } => Language.GetPluralized("Inbox.KeptLives", data.Count),
            _ => string.Join("  ", Gifts(data).Select(gift => gift.Goods.FormatAmount(gift.Count * data.Count))),
        };
        // Without room for a second line, a short text and the name above it are in the middle of the row.
        about.Height = Math.Min(about.PreferredSize.Y, MaxAboutHeight);
    }

    static List<Gift> Gifts(RequestInfo data) => GiftPack.Of(data.Pack).gifts;

    protected override void OnUpdate()
    {
        // Only requests in the save without a letter depend on how many can be taken. Letters can
        // be opened regardless. This is checked on each update, because the number may change
        // while the row is visible.
        bool fits = shown is not { IsInSave: true, HasNoLetter: true } || RequestsManager.Instance.CountTakeable(shown) > 0;
        take.Interactable = answer.Interactable = befriend.Interactable = read.Interactable = fits && !MessagesManager.Instance.IsBeingTaken(shown!);
    }
}
