using Hopreel.Game.Social.Clans.Chat;

namespace Hopreel.Game.Social.Clans;

public sealed partial class UIMyClanPopup
{
    const float PanelY = -222, PageHeight = 992, SignY = 404, TabWidth = 300, TabY = 40, TabSill = 84;

    readonly ToggleGroup tabs = new();
    readonly Row flags = new() { Anchor = Anchor.Top, Y = TabY };
    readonly SceneObject pages = new("Pages") { Width = PopupPanel.ContentWidth, Height = PageHeight }, rooms = new("Rooms") { Anchor = Anchor.Fill };
    readonly ContentCover cover = new();
    readonly Column closed = new(44) { Width = PopupPanel.ContentWidth, Padding = new(0, 36, 0, 16) };
    readonly ClanTent tent = new() { Anchor = Anchor.Top, Pivot = new(.5f, 0), Y = ClanTent.Foot, Sill = TabSill };
    readonly UIClanCreateModifyTab form = new();
    readonly ClanChatView chat = new(PopupPanel.ContentWidth, PageHeight);
    readonly ClanPage page = new(PageHeight);
    KitTab find = null!, found = null!, talk = null!, people = null!;
    PopupPanel panel = null!;

    protected internal override void Layout()
    {
        pages.Add(rooms, cover);
        find = AddTab("clan.find", new TabRecommendedClan(PageHeight));
        found = AddTab("clan.new", form);
        talk = AddTab("clan.chat", chat);
        people = AddTab("clan.people", page);
        closed.Add(
            PopupPanel.Paragraph("clan.closed"), new Caption(() => Language.Get("HUD.OpensAt", OpeningLevel)) { Width = PopupPanel.ContentWidth },
            new KitButton(ButtonColour.Green, "Button.Play") { WhenClicked = Play });

        panel = new PopupPanel { Y = PanelY, Padding = new(80, 62, 80, 70), Children = [closed, pages] };
        panel.Frame.Insert(0, tent);
        panel.Ribbon.Y = SignY;
        panel.Frame.Add(flags);
        Show(panel);
        form.Edited += ShowDraft;
        found.Changed += isOn =>
        {
            if (isOn) form.Show(clan: null);
            ShowDraft();
        };
    }

    KitTab AddTab(string textKey, SceneObject page)
    {
        rooms.Add(page).Active = false;
        var tab = flags.Add(new KitTab(textKey, tabs, TabWidth));
        tab.Changed += isOn => page.Active = isOn;
        return tab;
    }
}
