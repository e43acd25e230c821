using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Hud;

namespace Hopreel.Game.Seasonal.Pass;

/// <summary>
/// Announces a new season, or reports the end of a season. After the report, the player gets the gifts that they had not taken, in whatever way they
/// close the window.
/// </summary>
public sealed class UIBattlePassEventPopup : UIPopupWindow
{
    const float ButtonWidth = 460;
    const string Box = "chest_3";

    readonly SeasonPicture picture = new(PopupPanel.ContentWidth);
    readonly Caption words = PopupPanel.Paragraph();
    readonly EndsIn time = new(() => Pass.SecondsLeft, "Pass.EndsIn");
    readonly KitButton go = new(ButtonColour.Green, "", ButtonWidth) { Name = "Go" };
    PopupPanel panel = null!;
    EndedSeason? ended;

    static VintoPassController Pass => VintoPassController.Instance;

    /// <param name="ended">The season that has ended. Null to announce the new one.</param>
    public void Open(EndedSeason? ended)
    {
        SetSeason(ended);
        OpenWindow();
        if (ended == null)
            AudioManager.PlayUISound("season");
    }

    public override void CloseWindow()
    {
        bool wasOpen = IsWindowVisible();
        base.CloseWindow();
        if (!wasOpen)
            return;
        if (ended == null)
        {
            Pass.MarkSeasonAsShown();
            return;
        }
        VintoPassController.MarkEndAsShown(ended);
        var title =
            ended.CompletedSteps < VintoPassPresetSettings.Current.steps.Count ? SkeletalTitle.TitleType.Rewards : SkeletalTitle.TitleType.PassCongratulaions;
        UIMainController.Window<UIOpenGiftBoxPopup>().Open(ended.Gifts, title, Box, offersExtraGift: false);
        Pass.Announce();
    }

    protected override void CreateWindow()
    {
        base.CreateWindow();
        var pass = Pass;
        pass.SeasonBegan += OnSeasonBegan;
        WhenDestroyed(() => pass.SeasonBegan -= OnSeasonBegan);
    }

    protected internal override void Layout()
    {
        go.Clicked += () =>
        {
            bool isNew = ended == null;
            CloseWindow();
            if (isNew)
                UIGameWindow.Instance!.OpenTab(BottomMenu.Episode);
        };
        Show(panel = new PopupPanel { Gap = 30, Children = [picture, words, time, go] });
    }

    // If a new season begins while the window announces the one before it, the window announces the new one instead.
    void OnSeasonBegan()
    {
        if (IsWindowVisible() && ended == null)
            SetSeason(null);
    }

    void SetSeason(EndedSeason? ended)
    {
        this.ended = ended;
        var season = ended?.Season ?? PassSeason.Current;
        picture.Show(season);
        panel.Ribbon.Title.Key = season.name;
        words.SetText(
            ended is { CompletedSteps: var steps }
                ? () => Language.GetPluralized("event.Pass.enddesc", steps)
                : () => $"{Language.Get($"{season.name}.Text")} {Language.Get("Pass.Steps", VintoPassPresetSettings.Current.steps.Count)}"
        );
        go.Word.Key = ended == null ? "event.Pass.go" : "event.Pass.open";
        time.Active = ended == null;
    }
}
