using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Net;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Clans;

/// <summary>
/// The player's clan, with its chat and its members. Players without a clan can find or found one here.
/// Players whose level is too low read what they can expect.
/// </summary>
public sealed partial class UIMyClanPopup : UIPopupWindow
{
    enum View { None, Closed, NoClan, InClan }

    /// <summary>Seconds between two requests about the clan, unless the server reports news before.</summary>
    const float SecondsBetweenLooks = 10;

    /// <summary>While the player has no clan, the tent shows random badges, each for this many seconds.</summary>
    const float BadgeSeconds = 1.4f;

    View view;
    (string Clan, int Members) greeted;

    static OwnProfile Own => OwnProfile.Instance!;

    static int OpeningLevel => ResourceManager.GetGameSettings().ClanOpenMatch3Level + 1;

    public override void OpenWindow()
    {
        view = View.None;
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
        var now = GameController.Instance!.HighestLevel < OpeningLevel ? View.Closed : Own.Profile.clantag == "" ? View.NoClan : View.InClan;
        if (view != now) Turn(view = now);
        ClanNews.Tell();
        cover.Active = view == View.InClan && Own.Clan == null;
        tabs.Pages.Active = !cover.Active;
        if (view == View.InClan && Own.Clan is { } clan) Show(clan);
    }

    void Turn(View to)
    {
        StopRoutines();
        tent.Clear();
        greeted = default;
        closed.Active = to == View.Closed;
        tabs.Active = room.Active = to != View.Closed;
        foreach (var tab in (KitTab[])[find, found]) tab.Active = to == View.NoClan;
        foreach (var tab in (KitTab[])[talk, people]) tab.Active = to == View.InClan;
        panel.Ribbon.Title.Key = to == View.InClan ? "clan.mine" : "clan.all";
        if (to != View.InClan) Run(ShowBadges());
        if (to == View.Closed) return;
        Run(LookAround());
        (to == View.InClan ? talk : find).On = true;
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

    // Members may join or leave, the player may be removed, and the clan may be renamed.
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
        // Members may have joined or left since.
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

    // Shows the tent with the badge and the name that are in the form.
    void ShowDraft()
    {
        if (view != View.NoClan) return;
        panel.Ribbon.Title.Key = "clan.all";
        if (!found.On) return;
        tent.Show(form.Badge);
        if (form.ClanName != "") panel.Ribbon.ShowName(form.ClanName);
    }

    // Opens the slot machine, where players gain levels.
    void Play()
    {
        CloseWindow();
        UIGameWindow.Instance!.OnSlotMachineButtonClick();
    }
}
