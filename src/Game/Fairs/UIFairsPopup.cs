using Hopreel.Common.Ui.Map;
using Hopreel.Common.Ui.Map.Travel;

namespace Hopreel.Game.Fairs;

/// <summary>The list of the fairs that are open to the player, and the next one. A train above it shows the progress towards the next fair.</summary>
public sealed class UIFairsPopup : UIPopupWindow
{
    /// <summary>If the list is higher than this, the player can scroll it, and it opens with the next fair visible.</summary>
    const float MaxListHeight = 1040;

    readonly GiftTrain train = new();
    readonly KitList fairs = new(PopupPanel.ContentWidth, MaxListHeight, gap: 12);
    int shownStars;

    public override void OpenWindow()
    {
        train.ReturnToStart();
        ShowFairs();
        base.OpenWindow();
    }

    protected internal override void Layout() => Show(new PopupPanel("Fair.Title") { Gap = 28, Children = [train, fairs] });

    protected override void OnUpdate()
    {
        if (!IsWindowCompletelyOpen())
            return;
        int stars = GameController.Instance!.GetStars();
        train.Progress = AreaController.GetNextAreaData() is { } next ? Math.Min(1, stars / (float)next.starNeeded) : 1;
        // More stars may arrive while the window is open.
        if (stars != shownStars)
            ShowFairs();
    }

    void ShowFairs()
    {
        shownStars = GameController.Instance!.GetStars();
        fairs.Rows.DestroyChildren();
        foreach (var area in AreaController.OpenFairs)
            fairs.Rows.Add(new Episoder(area, CloseWindow));
        if (AreaController.GetNextAreaData() is { } next)
            fairs.Rows.Add(new Episoder(next, CloseWindow));
        fairs.Rows.Arrange();
        fairs.Height = Math.Min(fairs.Rows.Height, MaxListHeight);
        fairs.ScrollTo(fairs.Rows.Children[^1]);
    }
}
