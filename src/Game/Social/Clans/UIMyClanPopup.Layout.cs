/*
 * Builds the clan window's contents and connects their events. Players below the opening level get
 * lockedPage, the others tabContent. Layout only creates these parts: SwitchTo and Refresh choose
 * later which are active, so both rely on the fields that Layout fills.
 */
using Hopreel.Game.Net;
using Hopreel.Game.Social.Clans.Chat;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Clans;

public sealed partial class UIMyClanPopup
{
    const float PageHeight = 868,
        TabWidth = 300,
        TabHeight = 84;

    /// <summary>The panel is this much lower than usual, so that the counters do not cover the flag on the tent.</summary>
    const float RoomForCounters = 18;

    readonly KitTabs tabs = new(TabWidth, PageHeight);
    readonly SceneObject tabContent = new("Room") { Width = PopupPanel.ContentWidth, Height = PageHeight };
    readonly ContentCover cover = new();
    readonly Column lockedPage = new(44) { Width = PopupPanel.ContentWidth, Padding = new(0, 36, 0, 16) };
    readonly ClanTent tent = new() { FrontHeight = TabHeight };
    readonly UIClanCreateModifyTab form = new();
    readonly ClanChatView chat = new(PopupPanel.ContentWidth, PageHeight);
    readonly ClanPage page = new(PageHeight);
    KitTab findTab = null!,
        foundingTab = null!,
        chatTab = null!,
        membersTab = null!;
    PopupPanel panel = null!;

    protected internal override void Layout()
    {
        // The pages and the cover share this area: Refresh activates the cover while the data of
        // the player's clan is missing, and the pages otherwise.
        tabContent.Add(tabs.Pages, cover);
        findTab = tabs.Add("clan.find", new TabRecommendedClan(PageHeight));
        foundingTab = tabs.Add("clan.new", form);
        chatTab = tabs.Add("clan.chat", chat);
        membersTab = tabs.Add("clan.people", page);
        lockedPage.Add(
            PopupPanel.Paragraph("clan.closed"),
            new Caption(() => Language.Get("userprofile.CanNotJoinClanDesc", OpeningLevel)) { Width = PopupPanel.ContentWidth },
            new KitButton(ButtonColour.Green, "Button.Play") { WhenClicked = Play }
        );

        panel = new PopupPanel { Padding = new(80, 62, 80, 70), Children = [lockedPage, tabContent] };
        panel.PutBehind(tent, ClanTent.BottomY);
        panel.Y -= RoomForCounters;
        // The tabs sit on the frame, outside tabContent, so SwitchTo has to hide them separately
        // for locked players.
        panel.Frame.Add(tabs);
        Show(panel, showsCounters: true);
        membersTab.Changed += isOn =>
        {
            // The player may just have given a life in the chat, which counts for the clan.
            if (isOn)
                GameServer.Instance.RequestClanInfo(Own.Profile.clantag);
        };
        form.Edited += ShowDraft;
        foundingTab.Changed += isOn =>
        {
            // The draft keeps the entries while another tab is open. It is null at first, and
            // again once the player is in a clan.
            if (isOn)
                form.Show(draft);
            else
                draft = form.Entered;
            // Also needed when the tab closes: ShowDraft then puts the general title back in place
            // of the entered name.
            ShowDraft();
        };
    }
}
