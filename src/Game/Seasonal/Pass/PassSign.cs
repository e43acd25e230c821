using Hopreel.Common.Ui.Hud;

namespace Hopreel.Game.Seasonal.Pass;

/// <summary>The running step of the pass among the goals on the map, from when the player knows of the season. A tap opens the pass.</summary>
sealed class PassSign : UIBattlePassMiniPanel
{
    public PassSign()
    {
        Name = "Pass";
        Clicked += () => UIGameWindow.Instance!.OpenTab(BottomMenu.Episode);
    }

    static VintoPassController Pass => VintoPassController.Instance!;

    protected override void OnCreate()
    {
        base.OnCreate();
        var pass = Pass;
        pass.Changed += Follow;
        WhenDestroyed(() => pass.Changed -= Follow);
        Follow();
    }

    void Follow()
    {
        // Behind the last step there is only the bank, and that is golden.
        Active = Pass is { IsOpen: true, IsNew: false } && (Pass.Place.IsGolden || Pass.Place.Step < VintoPassPresetSettings.Current.steps.Count);
        if (Active) Show(Pass.Place);
    }
}
