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
        shownStars = GameController.Instance.GetStars();
        fairs.Rows.DestroyChildren();
        foreach (var area in AreaController.OpenFairs)
            AddRow(area);
        if (AreaController.GetNextAreaData() is { } next)
            AddRow(next);
        fairs.Rows.Arrange();
        fairs.Height = Math.Min(fairs.Rows.Height, MaxListHeight);
        fairs.ScrollTo(fairs.Rows.Children[^1]);
        base.OpenWindow();
    }

    protected internal override void Layout() => Show(new PopupPanel("Fair.Title") { Gap = 28, Children = [train, fairs] });

    protected override void OnUpdate()
    {
        if (!IsWindowCompletelyOpen())
            return;
        int stars = GameController.Instance.GetStars();
        var next = AreaController.GetNextAreaData();
        train.Progress = next != null ? Math.Min(1, stars / (float)next.starNeeded) : 1;
        // More stars may arrive while the window is open. Replaces only the row that counts them, and only until it offers the fair, because the player may be
        // tapping a button.
        if (next == null || shownStars == stars || shownStars >= next.starNeeded)
            return;
        fairs.Rows.Children[^1].Destroy();
        AddRow(next);
        shownStars = stars;
    }

    void AddRow(AreaData fair) => fairs.Rows.Add(new Episoder(fair, CloseWindow));
}
