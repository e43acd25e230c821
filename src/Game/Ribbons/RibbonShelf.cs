using Hopreel.Common.Ui.Hud;

namespace Hopreel.Game.Ribbons;

/// <summary>
/// A row with the player's ribbons. Ribbons that the player does not have yet are pale. A tap tells what a ribbon is for, and what the next step
/// needs.
/// </summary>
sealed class RibbonShelf : Row
{
    const float Widest = 84, Space = 9, TextWidth = 460;

    public RibbonShelf() : base(Space)
    {
        float side = Math.Min(Widest, (PopupPanel.ContentWidth + Space) / Achievement.Ribbons.Count() - Space);
        foreach (var ribbon in Achievement.Ribbons)
        {
            var rosette = new Rosette(side);
            Add(new Button { Name = $"Ribbon.{ribbon.Key}", Size = rosette.Size, Children = [rosette], WhenClicked = () => Tell(rosette, ribbon) });
        }
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        foreach (var (rosette, ribbon) in GetAllBelow<Rosette>(inactiveToo: true).Zip(Achievement.Ribbons))
            rosette.Show(ribbon.LastOrDefault(step => step.IsCompleted) ?? ribbon.First());
    }

    static void Tell(Rosette rosette, IEnumerable<Achievement> ribbon)
    {
        var words = new Column(8);
        if (ribbon.LastOrDefault(step => step.IsCompleted) is { } last) words.Add(new Caption(() => last.Words) { MaxWidth = TextWidth });
        if (ribbon.FirstOrDefault(step => !step.IsCompleted) is { } next)
            words.Add(new Caption(() => Language.Get("Ribbon.Next", next.Words), Styles.Small) { MaxWidth = TextWidth });
        UIGameWindow.Instance?.ShowBubble(rosette, words);
    }
}
