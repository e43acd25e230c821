using Hopreel.Common.Ui.Hud;

namespace Hopreel.Game.Seasonal.Pass;

/// <summary>
/// Shows the current step of the pass among the goals on the map, once the player has been told about the season. A tap opens the pass.
/// </summary>
sealed class PassSign : UIBattlePassMiniPanel
{
    public PassSign()
    {
        Name = "Pass";
        Clicked += () => UIGameWindow.Instance!.OpenTab(BottomMenu.Episode);
    }

    static VintoPassController Pass => VintoPassController.Instance;

    protected override void OnCreate()
    {
        base.OnCreate();
        var pass = Pass;
        pass.Changed += Refresh;
        WhenDestroyed(() => pass.Changed -= Refresh);
        Refresh();
    }

    void Refresh()
    {
        // After the last step, only players with the golden ticket still see the sign, until the bank is full, because only they get the coins of the bank.
        Active = Pass is { IsOpen: true, IsNew: false, Progress: { IsBankOpen: false } or { HasGoldenTicket: true, IsBankFull: false } };
        if (Active)
            Show(Pass.Progress);
    }
}
