using Hopreel.Game.Net;
using Hopreel.Game.Social.Clans.Chat;
using Hopreel.Game.Social.Players;
using Hopreel.Game.Ui.Hud;

namespace Hopreel.Game.Social.Clans;

/// <summary>
/// The tent of the player's clan, where he talks with the others and sees who they are. Who has none finds one here, and who has not come so
/// far yet reads what awaits him.
/// </summary>
public sealed partial class UIMyClanPopup : UIPopupWindow
{
    enum Face { None, Closed, NoClan, InClan }

    Face face;

    static OwnProfile Own => OwnProfile.Instance!;

    static int OpeningLevel => ResourceManager.GetGameSettings().ClanOpenMatch3Level + 1;

    public override void OpenWindow()
    {
        face = Face.None;
        base.OpenWindow();
        Refresh();
        // Others may have sent him away, or changed what the clan is called.
        if (face != Face.Closed) GameServer.Instance!.RequestUserProfile(AppUtils.GetUserTag());
    }

    protected override void CreateWindow()
    {
        base.CreateWindow();
        Own.Changed += Refresh;
    }

    protected override void OnDestroy()
    {
        if (OwnProfile.Instance is { } own) own.Changed -= Refresh;
        base.OnDestroy();
    }

    void Refresh()
    {
        if (!IsWindowVisible()) return;
        var now = GameController.Instance!.HighestLevel < OpeningLevel ? Face.Closed : Own.Profile.clantag == "" ? Face.NoClan : Face.InClan;
        if (face != now) Turn(face = now);
        if (face != Face.InClan) return;
        if (Own.Clan is { } clan) Show(clan);
    }

    void Turn(Face to)
    {
        closed.Active = to == Face.Closed;
        flags.Active = pages.Active = to != Face.Closed;
        foreach (var tab in (KitTab[])[find]) tab.Active = to == Face.NoClan;
        foreach (var tab in (KitTab[])[talk, people]) tab.Active = to == Face.InClan;
        if (to != Face.Closed) (to == Face.InClan ? talk : find).On = true;
        panel.Ribbon.Y = to == Face.Closed ? ClosedSignY : SignY;
        panel.Ribbon.Title.Key = to == Face.InClan ? "clan.mine" : "clan.all";
    }

    void Show(ClanInfoS clan)
    {
        panel.Ribbon.Title.Text = KitName.Plain(clan.name);
        chat.Show(clan);
    }

    // To the machine, where levels come from.
    void Play()
    {
        CloseWindow();
        UIGameWindow.Instance!.OnSlotMachineButtonClick();
    }
}
