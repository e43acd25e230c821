using Hopreel.Game.Net;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Clans;

/// <summary>Shows any clan and its members. Players without a clan can join it here.</summary>
public sealed class UIClanInfoPopup : UIPopupWindow
{
    const float PageHeight = 860;

    /// <summary>Seconds until the next request if the server did not answer.</summary>
    const float SecondsToRetry = 10;

    readonly ClanTent tent = new();
    readonly ClanPage page = new(PageHeight);
    readonly KitButton join = new(ButtonColour.Orange, "clan.join", 420);
    PopupPanel panel = null!;
    ClanInfoS clan = new();

    /// <summary>Opens the window at once with the data that the caller has, for example from a list. The rest appears when it has been loaded.</summary>
    public static void Open(ClanInfoS clan)
    {
        var window = UIMainController.Window<UIClanInfoPopup>();
        window.Show(clan);
        window.OpenWindow();
        window.StopRoutines();
        window.Run(window.Fetch());
    }

    protected internal override void Layout()
    {
        panel = new PopupPanel
        {
            Gap = 20,
            Padding = new(80, 62, 80, 60),
            Children = [page, join],
        };
        panel.PutBehind(tent, ClanTent.BottomY);
        Show(panel);
        page.MembersLoaded += tent.ShowMembers;
        join.Clicked += () => ClanActions.Instance.Join(clan);
    }

    protected override void CreateWindow()
    {
        base.CreateWindow();
        var own = OwnProfile.Instance;
        own.Changed += Refresh;
        WhenDestroyed(() => own.Changed -= Refresh);
    }

    // Called when the player's profile or clan has changed: they may have joined, left or changed the clan that is shown here.
    void Refresh()
    {
        if (IsWindowVisible())
            Run(ShowChanges());
    }

    // Waits for the end of the player's action, because the window closes when they have joined the clan.
    IEnumerator<Wait> ShowChanges()
    {
        yield return Wait.Until(() => !ClanActions.Instance.IsBusy);
        if (IsWindowVisible())
            Show(clan);
    }

    void Show(ClanInfoS shown)
    {
        if (shown.clantag != clan.clantag)
            tent.Clear();
        // The game knows the player's own clan even if the caller does not, or offline.
        clan = OwnProfile.Instance.Clan is { } own && own.clantag == shown.clantag ? own : shown;
        panel.Ribbon.ShowName(clan.name);
        tent.Show(clan.badge, clan.level);
        page.Show(clan);
        join.Active = OwnProfile.Instance.Profile.clantag == "";
        join.IsPayable = ClanActions.GetJoinRefusal(clan) == null;
    }

    IEnumerator<Wait> Fetch()
    {
        while (IsWindowVisible())
        {
            var asking = GameServer.Instance.RequestClanInfo(clan.clantag);
            yield return Wait.For(asking);
            if (asking.Result is { } found)
            {
                Show(found);
                yield break;
            }
            yield return Wait.Seconds(SecondsToRetry);
        }
    }
}
