using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Net;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Clans;

/// <summary>
/// The tent of the player's clan, where he talks with the others and sees who they are. Who has none finds one here or founds his own, and
/// who has not come so far yet reads what awaits him.
/// </summary>
public sealed partial class UIMyClanPopup : UIPopupWindow
{
    enum Face { None, Closed, NoClan, InClan }

    /// <summary>Seconds from one look at the clan to the next, if the server does not call before.</summary>
    const float SecondsBetweenLooks = 10;

    /// <summary>Seconds for which a badge hangs there that a clan could have.</summary>
    const float BadgeSeconds = 1.4f;

    Face face;
    (string Clan, int Members) greeted;

    static OwnProfile Own => OwnProfile.Instance!;

    static int OpeningLevel => ResourceManager.GetGameSettings().ClanOpenMatch3Level + 1;

    public override void OpenWindow()
    {
        face = Face.None;
        base.OpenWindow();
        Refresh();
    }

    public override void CloseWindow()
    {
        StopRoutines();
        base.CloseWindow();
    }

    protected override void CreateWindow()
    {
        base.CreateWindow();
        var own = OwnProfile.Instance!;
        own.Changed += Refresh;
        WhenDestroyed(() => own.Changed -= Refresh);
    }

    void Refresh()
    {
        if (!IsWindowVisible()) return;
        var now = GameController.Instance!.HighestLevel < OpeningLevel ? Face.Closed : Own.Profile.clantag == "" ? Face.NoClan : Face.InClan;
        if (face != now) Turn(face = now);
        ClanNews.Tell();
        cover.Active = face == Face.InClan && Own.Clan == null;
        tabs.Pages.Active = !cover.Active;
        if (face == Face.InClan && Own.Clan is { } clan) Show(clan);
    }

    void Turn(Face to)
    {
        StopRoutines();
        tent.Clear();
        greeted = default;
        closed.Active = to == Face.Closed;
        tabs.Active = room.Active = to != Face.Closed;
        foreach (var tab in (KitTab[])[find, found]) tab.Active = to == Face.NoClan;
        foreach (var tab in (KitTab[])[talk, people]) tab.Active = to == Face.InClan;
        panel.Ribbon.Title.Key = to == Face.InClan ? "clan.mine" : "clan.all";
        if (to != Face.InClan) Run(ShowBadges());
        if (to == Face.Closed) return;
        Run(LookAround());
        (to == Face.InClan ? talk : find).On = true;
    }

    void Show(ClanInfoS clan)
    {
        panel.Ribbon.ShowName(clan.name);
        tent.Show(clan.badge, clan.level);
        chat.Show(clan);
        page.Show(clan);
        if (greeted == (clan.clantag, clan.member)) return;
        greeted = (clan.clantag, clan.member);
        Run(Greet());
    }

    // Others come and go, send him away, or change what the clan is called.
    static IEnumerator<Wait> LookAround()
    {
        while (true)
        {
            int rings = GameServer.Instance!.Rings;
            yield return Wait.For(GameServer.Instance.RequestUserProfile(AppUtils.GetUserTag()));
            double latest = App.Clock.RealNow + SecondsBetweenLooks;
            yield return Wait.Until(() => GameServer.Instance.Rings != rings || App.Clock.RealNow >= latest);
        }
    }

    IEnumerator<Wait> Greet()
    {
        var company = greeted;
        var asking = GameServer.Instance!.RequestClanMemberList(company.Clan);
        yield return Wait.For(asking);
        // Somebody may have come or gone since.
        if (company == greeted && asking.Result is { } members) tent.Greet(members.arrfriendinfo);
    }

    IEnumerator<Wait> ShowBadges()
    {
        while (true)
        {
            if (!found.On) tent.Show(ClanBadge.Draw());
            yield return Wait.Seconds(BadgeSeconds);
        }
    }

    // The tent looks as it will, while he still thinks about it.
    void ShowDraft()
    {
        if (face != Face.NoClan) return;
        panel.Ribbon.Title.Key = "clan.all";
        if (!found.On) return;
        tent.Show(form.Badge);
        if (form.ClanName != "") panel.Ribbon.ShowName(form.ClanName);
    }

    // To the machine, where levels come from.
    void Play()
    {
        CloseWindow();
        UIGameWindow.Instance!.OnSlotMachineButtonClick();
    }
}
