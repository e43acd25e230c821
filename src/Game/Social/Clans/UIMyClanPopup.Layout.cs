using Hopreel.Game.Social.Clans.Chat;

namespace Hopreel.Game.Social.Clans;

public sealed partial class UIMyClanPopup
{
    const float PageHeight = 992, TabWidth = 300, TabSill = 84;

    readonly KitTabs tabs = new(TabWidth, PageHeight);
    readonly SceneObject room = new("Room") { Width = PopupPanel.ContentWidth, Height = PageHeight };
    readonly ContentCover cover = new();
    readonly Column closed = new(44) { Width = PopupPanel.ContentWidth, Padding = new(0, 36, 0, 16) };
    readonly ClanTent tent = new() { Sill = TabSill };
    readonly UIClanCreateModifyTab form = new();
    readonly ClanChatView chat = new(PopupPanel.ContentWidth, PageHeight);
    readonly ClanPage page = new(PageHeight);
    KitTab find = null!, found = null!, talk = null!, people = null!;
    PopupPanel panel = null!;

    protected internal override void Layout()
    {
        room.Add(tabs.Pages, cover);
        find = tabs.Add("clan.find", new TabRecommendedClan(PageHeight));
        found = tabs.Add("clan.new", form);
        talk = tabs.Add("clan.chat", chat);
        people = tabs.Add("clan.people", page);
        closed.Add(
            PopupPanel.Paragraph("clan.closed"), new Caption(() => Language.Get("userprofile.CanNotJoinClanDesc", OpeningLevel)) { Width = PopupPanel.ContentWidth },
            new KitButton(ButtonColour.Green, "Button.Play") { WhenClicked = Play });

        panel = new PopupPanel { Padding = new(80, 62, 80, 70), Children = [closed, room] };
        panel.StandBefore(tent, ClanTent.Foot);
        panel.Frame.Add(tabs);
        Show(panel);
        form.Edited += ShowDraft;
        found.Changed += isOn =>
        {
            if (isOn) form.Show(clan: null);
            ShowDraft();
        };
    }
}
