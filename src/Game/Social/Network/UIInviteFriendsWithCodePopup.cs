using Hopreel.Common.Gifts;
using Hopreel.Game.Net;

namespace Hopreel.Game.Social.Network;

/// <summary>
/// Shows a ticket with the player's code, to invite friends. A player who was invited can enter the inviter's code here, once. Both get the same present: the
/// invited player at once, the inviter when the invited player has played a little. If no other computer can reach the game server, codes cannot be entered.
/// </summary>
public sealed class UIInviteFriendsWithCodePopup : UIPopupWindow
{
    const int MaxCodeLength = 12;
    const float SignY = 130,
        LoneSignY = -6,
        TabWidth = 340,
        PageHeight = 630,
        LonePageHeight = 380,
        GoodsSide = 150;
    const float TicketHeight = 370,
        RabbitSide = 230,
        RabbitY = 130,
        HiddenY = 30,
        RiseSeconds = .5f,
        PawSeconds = .5f;

    readonly Ticket ticket = new("invite.ticket") { Anchor = Anchor.Bottom, Pivot = new(.5f, 0) };
    readonly Stamp paw = new("social/paw") { Position = new(236, -66), Rotation = -14 };
    readonly Image rabbit = new("symbols/raid-rabbit") { Width = RabbitSide, Height = RabbitSide };
    readonly Column page = new(30) { Width = PopupPanel.ContentWidth };
    readonly KitTabs tabs = new(TabWidth);
    readonly Caption text = PopupPanel.Paragraph();
    readonly Row present = new(40) { Height = GoodsSide + 30 };
    readonly KitButton copy = new(ButtonColour.Orange, "invite.copy", 480);
    readonly KitField field = new(560, "invite.hint")
    {
        Name = "Code",
        MaxLength = MaxCodeLength,
        ExtractFromPaste = Links.ExtractCode,
    };
    readonly KitButton claim = new(ButtonColour.Green, "invite.claim", 480);
    KitTab inviteTab = null!,
        claimTab = null!;
    PopupPanel panel = null!;

    /// <summary>Whether friends can use the same game server.</summary>
    static bool IsShared => ResourceManager.GetGeneralSettings().IsServerShared;

    static bool CanClaim => IsShared && !StorageController.Progress.EverInputInviteCode;

    public override void OpenWindow()
    {
        field.Text = "";
        (paw.Active, claim.Interactable) = (false, true);
        tabs.Active = CanClaim;
        panel.Ribbon.Y = CanClaim ? SignY : LoneSignY;
        page.Height = IsShared ? PageHeight : LonePageHeight;
        inviteTab.IsOn = true;
        ShowPage();
        base.OpenWindow();
        rabbit.KillTweens();
        rabbit.Y = HiddenY;
        rabbit.MoveYTo(RabbitY, RiseSeconds).Delay(RiseSeconds).Ease(Ease.OutBack);
    }

    protected internal override void Layout()
    {
        inviteTab = tabs.Add("invite.mine");
        claimTab = tabs.Add("invite.yours");
        foreach (var gift in GiftPack.Of("InviteGift").gifts)
            present.Add(new GoodsIcon(gift.Goods, gift.Count, GoodsSide));
        page.Add(text, present, copy, field, claim);
        ticket.Add(paw);
        panel = new PopupPanel("invite.title")
        {
            Gap = 26,
            Padding = new(80, 128, 80, 70),
            Children =
            [
                new SceneObject("Ticket")
                {
                    Width = PopupPanel.ContentWidth,
                    Height = TicketHeight,
                    Children = [rabbit, ticket],
                },
                page,
            ],
        };
        panel.Frame.Add(tabs);
        Show(panel);
        claimTab.Changed += _ => ShowPage();
        field.Changed += _ => ShowCode();
        field.Submitted += _ => claim.Click();
        copy.Clicked += Copy;
        claim.Clicked += () =>
        {
            if (claim.Interactable)
                Run(Claim());
        };
    }

    // Updated in every frame, because the player gets their code only with the first login.
    protected override void OnUpdate() => ShowCode();

    void ShowPage()
    {
        bool claims = claimTab.IsOn;
        (field.Active, claim.Active, copy.Active, present.Active) = (claims, claims, !claims, !claims && IsShared);
        text.Key =
            claims ? "invite.enter"
            : IsShared ? "invite.text"
            : "invite.textHere";
        ShowCode();
    }

    void ShowCode()
    {
        ticket.Code = claimTab.IsOn ? NormaliseCode(field.Text) : AppUtils.GetUserTag();
        copy.Interactable = !IsShared || ticket.Code != "";
    }

    // Accepts a code as people write it: with a "#", in small letters, or with spaces around it.
    static string NormaliseCode(string code) => code.Trim(' ', '#').ToUpperInvariant();

    void Copy()
    {
        Links.CopyForFriends(Language.Get("share.customShareTextFromSettings"));
        AnalyticsController.Track(new Invite());
        AnalyticsController.Track(new Share("fb", AppUtils.GetUserTag(), "userTag"));
        UIInformationWindowPopup.Tell("invite.copied");
    }

    IEnumerator<Wait> Claim()
    {
        string friend = NormaliseCode(field.Text);
        if (friend == "" || friend == AppUtils.GetUserTag())
        {
            UILostConnectionPopup.Tell(friend == "" ? PopupMessage.EmptyCode : PopupMessage.UserSelf);
            yield break;
        }
        claim.Interactable = false;
        // The claim is recorded even if the player has closed the window meanwhile. The present is then shown separately.
        var asking = GameServer
            .Instance.InviteClaimReward(friend)
            .OnSuccess(answer =>
            {
                if (answer.IsAccepted)
                    RecordClaim();
            });
        yield return Wait.For(asking);
        if (asking.Result is not { IsAccepted: true })
        {
            claim.Interactable = true;
            if (GetRefusalReason(asking.Answer!) is { } reason)
                UILostConnectionPopup.Tell(reason);
            else
                UILostConnectionPopup.OfferRetry(this, Claim);
            yield break;
        }
        yield return Wait.For(paw.ComeDown());
        yield return Wait.Seconds(PawSeconds);
        CloseWindow();
        Grants.Instance.OpenBox("invitation");
    }

    static void RecordClaim()
    {
        StorageController.Progress.EverInputInviteCode = true;
        StorageController.Instance.SaveAll();
    }

    /// <summary>Returns why the server has refused the code. Null if the request failed for another reason, such as a lost connection.</summary>
    static PopupMessage? GetRefusalReason(GameServerResponse<InviteClaim> answer) =>
        (answer.Status, answer.data?.code) switch
        {
            (GameServerResponseStatus.GameError, _) => null,
            (_, InviteClaim.NoSuchPlayer) => PopupMessage.UserInvalid,
            (_, InviteClaim.AlreadyClaimed) => answer.data!.isOwnGuest ? PopupMessage.UserOwnGuest : PopupMessage.HasInputUserCode,
            _ => null,
        };
}
