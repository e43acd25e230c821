using Hopreel.Game.Net;
using Hopreel.Game.Social.Clans.Chat;
using Hopreel.Game.Social.Players;
using Hopreel.Game.Social.Ranks;

namespace Hopreel.Game.Social.Clans;

public sealed partial class UIMyClanPopup
{
    const float PanelY = -78, PageHeight = 1000, SignY = 130, ClosedSignY = -6, TabWidth = 300, TabY = 40, PictureSide = 300;

    readonly ToggleGroup tabs = new();
    readonly Row flags = new() { Anchor = Anchor.Top, Y = TabY };
    readonly SceneObject pages = new("Pages") { Width = PopupPanel.ContentWidth, Height = PageHeight };
    readonly Column closed = new(44) { Width = PopupPanel.ContentWidth, Padding = new(0, 60, 0, 0) };
    readonly ClanChatView chat = new(PopupPanel.ContentWidth, PageHeight);
    KitTab find = null!, talk = null!, people = null!;
    PopupPanel panel = null!;

    protected internal override void Layout()
    {
        var recommended = new AskedList<UIGlobalRankClanItem, Ranked<ClanInfoS>>(PopupPanel.ContentWidth, PageHeight) { Empty = ("clan.nonefound", "icons/clan") };
        recommended.Ask(() => GameServer.Instance!.RequestClanRankList(ListType.ClanRecommended, (ISOCountryCode)Own.Profile.country),
            answer => [.. answer.arrclaninfo.Select((clan, place) => new Ranked<ClanInfoS>(place, clan))]);
        var members = new AskedList<UIGlobalRankPlayerItem, Ranked<FriendInfoS>>(PopupPanel.ContentWidth, PageHeight) { Empty = ("Ranks.Empty", "icons/friends") };
        members.Ask(() => GameServer.Instance!.RequestClanMemberList(Own.Profile.clantag),
            answer => [.. answer.arrfriendinfo.Select((member, place) => new Ranked<FriendInfoS>(place, member))]);

        find = AddTab("clan.find", recommended);
        talk = AddTab("clan.chat", chat);
        people = AddTab("clan.people", members);
        closed.Add(
            new KitIcon("icons/clan", PictureSide), PopupPanel.Paragraph("clan.closed"), new Caption(() => Language.Get("HUD.OpensAt", OpeningLevel), Styles.Gold),
            new KitButton(ButtonColour.Green, "Button.Play") { WhenClicked = Play });

        panel = new PopupPanel { Y = PanelY, Padding = new(80, 62, 80, 70), Children = [closed, pages] };
        panel.Frame.Add(flags);
        Show(panel);
    }

    KitTab AddTab(string textKey, SceneObject page)
    {
        pages.Add(page).Active = false;
        var tab = flags.Add(new KitTab(textKey, tabs, TabWidth));
        tab.Changed += isOn => page.Active = isOn;
        return tab;
    }
}
