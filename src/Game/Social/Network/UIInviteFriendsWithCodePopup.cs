using Hopreel.Common.Gifts;
using Hopreel.Game.Net;

namespace Hopreel.Game.Social.Network;

/// <summary>
/// A ticket for a friend, with the player's code on it. Who was invited himself enters, once, the code of whoever did it. He has a present at
/// once, and the other the same when his guest has played a little. Where nobody else reaches the game server, there is no code to enter.
/// </summary>
public sealed class UIInviteFriendsWithCodePopup : UIPopupWindow
{
    const int LongestCode = 12;
    const float SignY = 130, LoneSignY = -6, TabWidth = 340, PageHeight = 630, LonePageHeight = 380, GoodsSide = 150;
    const float TicketHeight = 370, RabbitSide = 230, RabbitY = 130, HiddenY = 30, Rising = .5f, PawShown = .5f;

    readonly Ticket ticket = new("invite.ticket") { Anchor = Anchor.Bottom, Pivot = new(.5f, 0) };
    readonly Stamp paw = new("social/paw") { Position = new(236, -66), Rotation = -14 };
    readonly Image rabbit = new("symbols/raid-rabbit") { Width = RabbitSide, Height = RabbitSide };
    readonly Column page = new(30) { Width = PopupPanel.ContentWidth };
    readonly KitTabs tabs = new(TabWidth);
    readonly Caption text = PopupPanel.Paragraph();
    readonly Row present = new(40) { Height = GoodsSide + 30 };
    readonly KitButton copy = new(ButtonColour.Orange, "invite.copy", 480);
    readonly KitField field = new(560, "invite.hint") { Name = "Code", MaxLength = LongestCode, Pick = Links.CodeIn };
    readonly KitButton claim = new(ButtonColour.Green, "invite.claim", 480);
    KitTab inviting = null!, claiming = null!;
    PopupPanel panel = null!;

    /// <summary>Whether friends can come to the same server.</summary>
    static bool IsShared => ResourceManager.GetGeneralSettings().IsServerShared;

    static bool MayClaim => IsShared && !StorageController.Progress.EverInputInviteCode;

    public override void OpenWindow()
    {
        field.Text = "";
        (paw.Active, claim.Interactable) = (false, true);
        tabs.Active = MayClaim;
        panel.Ribbon.Y = MayClaim ? SignY : LoneSignY;
        page.Height = IsShared ? PageHeight : LonePageHeight;
        inviting.On = true;
        ShowPage();
        base.OpenWindow();
        rabbit.KillTweens();
        rabbit.Y = HiddenY;
        rabbit.MoveYTo(RabbitY, Rising).Delay(Rising).Ease(Ease.OutBack);
    }

    protected internal override void Layout()
    {
        inviting = tabs.Add("invite.mine");
        claiming = tabs.Add("invite.yours");
        foreach (var gift in GiftPack.Of("InviteGift").gifts) present.Add(new GoodsIcon(gift.Goods, gift.Count, GoodsSide));
        page.Add(text, present, copy, field, claim);
        ticket.Add(paw);
        panel = new PopupPanel("invite.title")
        {
            Gap = 26, Padding = new(80, 128, 80, 70),
            Children = [new SceneObject("Ticket") { Width = PopupPanel.ContentWidth, Height = TicketHeight, Children = [rabbit, ticket] }, page],
        };
        panel.Frame.Add(tabs);
        Show(panel);
        claiming.Changed += _ => ShowPage();
        field.Changed += _ => ShowCode();
        field.Submitted += _ => claim.Click();
        copy.Clicked += Copy;
        claim.Clicked += () => { if (claim.Interactable) Run(Claim()); };
    }

    // The first login brings the code.
    protected override void OnUpdate() => ShowCode();

    void ShowPage()
    {
        bool claims = claiming.On;
        (field.Active, claim.Active, copy.Active, present.Active) = (claims, claims, !claims, !claims && IsShared);
        text.Key = claims ? "invite.enter" : IsShared ? "invite.text" : "invite.textHere";
        ShowCode();
    }

    void ShowCode()
    {
        ticket.Code = claiming.On ? Plain(field.Text) : AppUtils.GetUserTag();
        copy.Interactable = !IsShared || ticket.Code != "";
    }

    // As people write codes to each other.
    static string Plain(string code) => code.Trim(' ', '#').ToUpperInvariant();

    void Copy()
    {
        Links.CopyForFriends(Language.Get("share.customShareTextFromSettings"));
        AnalyticsController.Track(new Invite("copied"));
        UIInformationWindowPopup.Tell("invite.copied");
    }

    IEnumerator<Wait> Claim()
    {
        string friend = Plain(field.Text);
        if (friend == "" || friend == AppUtils.GetUserTag())
        {
            UILostConnectionPopup.Tell(friend == "" ? PopupMessage.EmptyCode : PopupMessage.UserSelf);
            yield break;
        }
        claim.Interactable = false;
        // Heard also by who has left meanwhile; the post then brings his present.
        var asking = GameServer.Instance!.InviteClaimReward(friend).Tell(answer => { if (answer.IsAccepted) Remember(); });
        yield return Wait.For(asking);
        claim.Interactable = true;
        if (asking.Result is not { IsAccepted: true })
        {
            if (ReasonOf(asking.Answer!) is { } reason) UILostConnectionPopup.Tell(reason);
            else UILostConnectionPopup.OfferAgain(this, Claim);
            yield break;
        }
        yield return Wait.For(paw.ComeDown());
        yield return Wait.Seconds(PawShown);
        CloseWindow();
        Grants.Instance!.OpenBox("invitation");
    }

    static void Remember()
    {
        StorageController.Progress.EverInputInviteCode = true;
        StorageController.Instance!.SaveAll();
        AnalyticsController.Track(new Invite("claimed"));
    }

    /// <summary>Null if the code is not to blame.</summary>
    static PopupMessage? ReasonOf(GameServerResponse<InviteClaim> answer) => (answer.Status, answer.data?.code) switch
    {
        (GameServerResponseStatus.GameError, _) => null,
        (_, InviteClaim.NoSuchPlayer) => PopupMessage.UserInvalid,
        (_, InviteClaim.AlreadyClaimed) => answer.data!.isOwnGuest ? PopupMessage.UserOwnGuest : PopupMessage.HasInputUserCode,
        _ => null,
    };
}
