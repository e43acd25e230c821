using Hopreel.Game.Net;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Clans;

/// <summary>The tent of any clan, with all who are in it. Whoever belongs to none may join there.</summary>
public sealed class UIClanInfoPopup : UIPopupWindow
{
    const float PageHeight = 860;

    /// <summary>Seconds until the server is asked again that did not answer.</summary>
    const float Patience = 10;

    readonly ClanTent tent = new();
    readonly ClanPage page = new(PageHeight);
    readonly KitButton join = new(ButtonColour.Orange, "clan.join", 420);
    PopupPanel panel = null!;
    ClanInfoS clan = new();

    /// <summary>What a list knows of it is seen at once, the rest as it comes.</summary>
    public static void Open(ClanInfoS clan)
    {
        var window = UIMainController.Window<UIClanInfoPopup>();
        window.tent.Clear();
        window.Show(clan);
        window.OpenWindow();
        window.StopRoutines();
        window.Run(window.Fetch());
    }

    protected internal override void Layout()
    {
        panel = new PopupPanel { Gap = 20, Padding = new(80, 62, 80, 60), Children = [page, join] };
        panel.StandBefore(tent, ClanTent.Foot);
        Show(panel);
        page.Came += tent.Greet;
        join.Clicked += () => ClanDesk.Instance!.Join(clan);
    }

    protected override void CreateWindow()
    {
        base.CreateWindow();
        var own = OwnProfile.Instance!;
        own.Changed += Refresh;
        WhenDestroyed(() => own.Changed -= Refresh);
    }

    // The player has joined it, left it, or changed it.
    void Refresh()
    {
        if (IsWindowVisible()) Show(OwnProfile.Instance!.Clan is { } own && own.clantag == clan.clantag ? own : clan);
    }

    void Show(ClanInfoS shown)
    {
        clan = shown;
        panel.Ribbon.ShowName(clan.name);
        tent.Show(clan.badge, clan.level);
        page.Show(clan);
        join.Active = OwnProfile.Instance!.Profile.clantag == "";
        join.IsPayable = ClanDesk.ReasonAgainst(clan) == null;
    }

    IEnumerator<Wait> Fetch()
    {
        while (IsWindowVisible())
        {
            var asking = GameServer.Instance!.RequestClanInfo(clan.clantag);
            yield return Wait.For(asking);
            if (asking.Result is { } found)
            {
                Show(found);
                yield break;
            }
            yield return Wait.Seconds(Patience);
        }
    }
}
