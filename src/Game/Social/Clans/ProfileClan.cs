using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Net;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Clans;

/// <summary>
/// The row with a player's clan on their profile. A tap opens the clan. Players without a clan can look for one, and a founder can remove members here.
/// </summary>
sealed class ProfileClan : Button, IView<FriendInfoS>
{
    const float BadgeSide = 96,
        NameWidth = 300,
        NameAloneWidth = 520,
        RowHeight = 130;

    readonly ClanBadge badge = new(BadgeSide);
    readonly KitName name = new(NameWidth);
    readonly Label code = new("", Styles.Small);
    readonly Column words = new(-2) { Align = Anchor.Left };
    readonly Row noClan = new(24)
    {
        Children =
        [
            new KitIcon("icons/clan", BadgeSide) { Opacity = .45f },
            new Caption("Profile.NoClan")
            {
                Width = NameWidth,
                Height = 60,
                Align = Anchor.Left,
            },
        ],
    };
    readonly KitSmallButton find = new(ButtonColour.Orange, "Profile.FindClan", 230),
        removeMember = new(ButtonColour.Red, "Profile.SendAway", 230);
    FriendInfoS player = new();

    public ProfileClan()
    {
        (Name, Width, Height) = ("Clan", PopupPanel.ContentWidth, RowHeight);
        var row = Add(new KitRow(PopupPanel.ContentWidth, RowHeight));
        words.Add(name, code);
        row.Add(badge, words, noClan, new Spacer(), find, removeMember);
        Clicked += OpenClan;
        find.Clicked += () =>
        {
            // The clans may already be open behind the profile.
            GetInParents<UIUserProfilePopup>()!.CloseWindow();
            UIGameWindow.Instance!.OpenTab(BottomMenu.Clan);
        };
        removeMember.Clicked += AskToRemove;
    }

    static OwnProfile Own => OwnProfile.Instance;

    public void Show(FriendInfoS player)
    {
        this.player = player;
        bool isOwn = player.usertag == Own.Profile.usertag,
            hasClan = player.clantag != "";
        badge.Active = words.Active = hasClan;
        // If the level is unknown, so is the clan: player data from letters and chats contain neither. The player may have a clan then.
        noClan.Active = !hasClan && player.level > 0;
        badge.Show(player.clanbadge);
        find.Active = isOwn && !hasClan && UIGameWindow.Instance?.IsOpen(BottomMenu.Clan) == true;
        removeMember.Active = !isOwn && Own.Clan is { } clan && clan.clantag == player.clantag && clan.foundertag == Own.Profile.usertag;
        name.Width = removeMember.Active ? NameWidth : NameAloneWidth;
        name.Show(player.clanname);
        code.Text = $"#{player.clantag}";
    }

    void OpenClan()
    {
        if (player.clantag != "")
            UIClanInfoPopup.Open(
                new()
                {
                    clantag = player.clantag,
                    name = player.clanname,
                    badge = player.clanbadge,
                }
            );
    }

    void AskToRemove()
    {
        var question = new AlertPopupParameters
        {
            TitleText = Language.Get("Profile.SendAway"),
            DescriptionText = Language.Get("Profile.SendAwayText", player.DisplayName),
            TemplateType = 1,
        };
        // The routine runs on the profile window, because that window stops its routines when it shows another player.
        var page = GetInParents<UIUserProfilePopup>()!;
        ClanActions.AskPlayer(question, () => page.Run(RemoveMember(page)));
    }

    IEnumerator<Wait> RemoveMember(UIUserProfilePopup page)
    {
        // Reads the clan's tag from the local player's profile, because the shown profile names no clan if it is loaded again after the removal.
        string clan = Own.Profile.clantag;
        bool isRemoved;
        removeMember.Interactable = false;
        // Enables the button again also if this routine is stopped, because the profile window was closed or shows another player.
        try
        {
            var removing = GameServer.Instance.PostClanMemberManage(clan, player.usertag);
            yield return Wait.For(removing);
            isRemoved = removing.Answer!.Status == GameServerResponseStatus.Ok;
            if (!isRemoved)
            {
                // Perhaps the server has removed the member and only its answer was lost, or the member has left.
                var asking = GameServer.Instance.RequestClanMemberList(clan);
                yield return Wait.For(asking);
                isRemoved = asking.Result is { } members && !members.arrfriendinfo.Exists(member => member.usertag == player.usertag);
            }
        }
        finally
        {
            removeMember.Interactable = true;
        }
        if (!isRemoved)
        {
            UILostConnectionPopup.OfferRetry(page, () => RemoveMember(page));
            yield break;
        }
        GameServer.Instance.RequestClanInfo(clan);
        UIInformationWindowPopup.Tell("Clan.SentAway", player.DisplayName);
        page.CloseWindow();
    }
}
