using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Net;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Clans;

/// <summary>
/// The player's clan, with its chat and its members. Players without a clan can find or found one here. Players whose level is too low see what a clan is good
/// for and which level they need.
/// </summary>
public sealed partial class UIMyClanPopup : UIPopupWindow
{
    enum View
    {
        None,
        Locked,
        NoClan,
        InClan,
    }

    /// <summary>Seconds between two requests for the clan's current data. The next request is sent earlier if the server reports news.</summary>
    const float SecondsBetweenUpdates = 10;

    /// <summary>While the player has no clan and is not founding one, the tent shows random badges, each for this many seconds.</summary>
    const float BadgeSeconds = 1.4f;

    View view;
    (string Clan, int Members) shownMembers;

    /// <summary>What the player has entered for a new clan. Null if they have not begun, or are in a clan now.</summary>
    ClanInfoS? draft;

    static OwnProfile Own => OwnProfile.Instance;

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
        var own = OwnProfile.Instance;
        own.Changed += Refresh;
        WhenDestroyed(() => own.Changed -= Refresh);
    }

    void Refresh()
    {
        if (!IsWindowVisible())
            return;
        var now =
            GameController.Instance.HighestLevel < OpeningLevel ? View.Locked
            : Own.Profile.clantag == "" ? View.NoClan
            : View.InClan;
        if (view != now)
            SwitchTo(view = now);
        ClanNews.Tell();
        cover.Active = view == View.InClan && Own.Clan == null;
        tabs.Pages.Active = !cover.Active;
        if (view == View.InClan && Own.Clan is { } clan)
            Show(clan);
    }

    void SwitchTo(View to)
    {
        StopRoutines();
        cover.ShowWaiting();
        tent.Clear();
        shownMembers = default;
        lockedPage.Active = to == View.Locked;
        tabs.Active = tabContent.Active = to != View.Locked;
        foreach (var tab in (KitTab[])[findTab, foundingTab])
            tab.Active = to == View.NoClan;
        foreach (var tab in (KitTab[])[chatTab, membersTab])
            tab.Active = to == View.InClan;
        if (to == View.InClan)
        {
            // The profile already contains these, even if the rest of the clan's data is still loading.
            panel.Ribbon.ShowName(Own.Profile.clanname);
            tent.Show(Own.Profile.clanbadge, Own.Profile.clanlevel);
        }
        else
        {
            panel.Ribbon.Title.Key = "clan.all";
            Run(ShowBadges());
        }
        if (to == View.Locked)
            return;
        Run(KeepClanUpdated());
        (to == View.InClan ? chatTab : findTab).IsOn = true;
        if (to == View.InClan)
            draft = null;
    }

    void Show(ClanInfoS clan)
    {
        panel.Ribbon.ShowName(clan.name);
        tent.Show(clan.badge, clan.level);
        chat.Show(clan);
        page.Show(clan);
        if (shownMembers == (clan.clantag, clan.member))
            return;
        shownMembers = (clan.clantag, clan.member);
        Run(ShowMembers());
    }

    // Loads the player's profile again and again, because members may join or leave, the player may be removed, and the clan may be renamed.
    IEnumerator<Wait> KeepClanUpdated()
    {
        while (true)
        {
            int notificationCount = GameServer.Instance.NotificationCount;
            yield return Wait.For(GameServer.Instance.RequestUserProfile(AppUtils.GetUserTag()));
            if (cover.Active)
            {
                yield return Wait.For(GameServer.Instance.RequestClanInfo(Own.Profile.clantag));
                // The player can also try again at once, without waiting for the next update.
                if (cover.Active)
                    cover.ShowNoConnection(() => SwitchTo(view));
            }
            double latest = App.Clock.RealNow + SecondsBetweenUpdates;
            yield return Wait.Until(() => GameServer.Instance.NotificationCount != notificationCount || App.Clock.RealNow >= latest);
        }
    }

    IEnumerator<Wait> ShowMembers()
    {
        var requested = shownMembers;
        var asking = GameServer.Instance.RequestClanMemberList(requested.Clan);
        yield return Wait.For(asking);
        // An outdated list is ignored: members may have joined or left since it was requested.
        if (requested != shownMembers)
            yield break;
        if (asking.Result is { } members)
            tent.ShowMembers(members.arrfriendinfo);
        else
            // The next update of the clan's data requests the members again.
            shownMembers = default;
    }

    IEnumerator<Wait> ShowBadges()
    {
        while (true)
        {
            if (!foundingTab.IsOn)
                tent.Show(ClanBadge.CreateRandom());
            yield return Wait.Seconds(BadgeSeconds);
        }
    }

    // While the player fills in the form for a new clan, shows the tent with the badge and the name from the form.
    void ShowDraft()
    {
        if (view != View.NoClan)
            return;
        panel.Ribbon.Title.Key = "clan.all";
        if (!foundingTab.IsOn)
            return;
        tent.Show(form.Badge);
        if (form.ClanName != "")
            panel.Ribbon.ShowName(form.ClanName);
    }

    // Opens the slot machine, where players gain levels.
    void Play()
    {
        CloseWindow();
        UIGameWindow.Instance!.OnSlotMachineButtonClick();
    }
}
