using Hopreel.Common.Ui.Hud;

namespace Hopreel.Game.Ribbons;

/// <summary>
/// A row with the player's ribbons. Ribbons that the player does not have yet are pale. A tap tells what a ribbon is for, and what the next step
/// needs.
/// </summary>
sealed class RibbonShelf : Row
{
    const float MaxSide = 84,
        Space = 9,
        TextWidth = 460;

    public RibbonShelf()
        : base(Space)
    {
        float side = Math.Min(MaxSide, (PopupPanel.ContentWidth + Space) / Achievement.Ribbons.Count() - Space);
        foreach (var ribbon in Achievement.Ribbons)
        {
            var rosette = new Rosette(side);
            Add(
                new Button
                {
                    Name = $"Ribbon.{ribbon.Key}",
                    Size = rosette.Size,
                    Children = [rosette],
                    WhenClicked = () => ShowTip(rosette, ribbon),
                }
            );
        }
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        foreach (var (rosette, ribbon) in GetAllInChildren<Rosette>(includeInactive: true).Zip(Achievement.Ribbons))
            rosette.Show(ribbon.LastOrDefault(step => step.IsCompleted) ?? ribbon.First());
    }

    static void ShowTip(Rosette rosette, IEnumerable<Achievement> ribbon)
    {
        var words = new Column(8);
        if (ribbon.LastOrDefault(step => step.IsCompleted) is { } last)
            words.Add(new Caption(() => last.Description) { MaxWidth = TextWidth });
        if (ribbon.FirstOrDefault(step => !step.IsCompleted) is { } next)
            words.Add(new Caption(() => Language.Get("Ribbon.Next", next.Description), Styles.Small) { MaxWidth = TextWidth });
        UIGameWindow.Instance?.ShowBubble(rosette, words);
    }
}
