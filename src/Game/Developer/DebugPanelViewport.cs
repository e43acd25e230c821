/*
 * Draws the fields and categories that DebugPanel holds and passes taps on its buttons back to
 * that panel. It keeps no state of the log itself: each update compares the panel's ChangeCount
 * with the count shown last and rebuilds the texts, buttons and list only if they differ. A button
 * therefore just changes the panel, and the raised count brings the result to the screen in a
 * later update. Lock switches between strip and sheet, and while locked only the problem counts
 * are refreshed.
 */
using SkiaSharp;

namespace Hopreel.Game.Developer;

/// <summary>
/// Shows the contents of <see cref="DebugPanel"/> in front of everything else. When locked, it is only a strip with the frame counter and the number
/// of problems, so that the game can be played. A tap on the strip unlocks it and shows the rest.
/// </summary>
public sealed class DebugPanelViewport : Column
{
    const float ListHeight = 600,
        ControlWidth = 146,
        lockAlphaMultiplier = .7f;

    static readonly Insets strip = new(30, 2, 30, 4),
        sheet = new(56, 40, 56, 60);

    static readonly SKColor systemColor = new(0x66, 0xff, 0x99),
        warningColor = new(0xe6, 0xe6, 0x66),
        errorColor = new(0xff, 0x66, 0x66);

    /// <summary>
    /// The position in this array is the rank for sorting: figures 0, warnings 1, errors 2.
    /// Array.IndexOf gives -1 for any other category.
    /// </summary>
    static readonly string[] builtInCategories = [DebugPanel.Figures, DebugPanel.Warning, DebugPanel.Error];

    readonly DebugPanel panel;
    readonly Label problems = new("", Styles.Number with { Size = 28, Colour = errorColor });
    readonly Row categoriesRect = new(10);
    readonly LongList<DebugPanelField, DebugPanel.Field> fieldsRect = new(DebugPanelField.LineWidth, ListHeight, gap: 4);
    readonly KitSmallButton ignoreButton;
    readonly SceneObject[] unlockedParts;
    KeyValuePair<string, bool>[] categories = [];
    /// <summary>
    /// The ChangeCount drawn last. The panel counts up from 0, so -1 forces a redraw.
    /// </summary>
    int shown = -1;

    public DebugPanelViewport(DebugPanel panel)
    {
        this.panel = panel;
        Name = "ViewportDebugPanel";
        (Anchor, Pivot, Gap) = (Anchor.Top, new(.5f, 1), 10);
        KeepAcrossScenes = Touchable = true;
        unlockedParts =
        [
            categoriesRect,
            fieldsRect,
            new Row(10)
            {
                Children =
                [
                    CreateButton("LOCK", () => Lock(true)),
                    CreateButton("CLEAR", panel.Clear),
                    ignoreButton = CreateButton("NO LOG", () => panel.IngorDefLog(!panel.ignoreDefLog)),
                    CreateButton("SHOW", () => panel.TurnAll(true)),
                    CreateButton("HIDE", () => panel.TurnAll(false)),
                    CreateButton("TOOLS", OpenTools),
                ],
            },
        ];
        Add(
            new Button
            {
                Name = "Strip",
                Children = [new Row(20) { Children = [new FpsCounterC(), problems] }],
                Width = 820,
                Height = 48,
                WhenClicked = () => Lock(!uiLock),
            }
        );
        foreach (var part in unlockedParts)
            Add(part);
        // Must come after unlockedParts is filled, because Lock goes through that array.
        Lock(true);
    }

    public bool uiLock { get; private set; }

    public void Lock(bool isLocked)
    {
        uiLock = isLocked;
        foreach (var part in unlockedParts)
            part.Active = !isLocked;
        (Picture, Padding, Opacity) = isLocked ? (App.Art.Get("kit/pill-counter"), strip, lockAlphaMultiplier) : (App.Art.Get("kit/panel-night"), sheet, 1);
        // Updates in the locked state record the count without filling the list, so without this
        // reset an unlocked sheet could stay out of date until the next change.
        shown = -1;
    }

    public static SKColor GetColorbyCategory(string key) =>
        key switch
        {
            DebugPanel.Figures => systemColor,
            DebugPanel.Warning => warningColor,
            DebugPanel.Error => errorColor,
            _ => SKColors.White,
        };

    protected override void OnUpdate()
    {
        base.OnUpdate();
        // Moves the panel back to the front, because new windows open in front of it.
        if (SiblingIndex != Parent!.Children.Count - 1)
            MoveToFront();
        if (shown == panel.ChangeCount)
            return;
        shown = panel.ChangeCount;
        // Counts fields, not messages: an error logged 50 times with the same text and trace
        // counts once. Hidden categories count too.
        int errors = panel.CountOf(DebugPanel.Error),
            warnings = panel.CountOf(DebugPanel.Warning);
        problems.Text = (errors, warnings) == (0, 0) ? "" : $"errors: {errors}, warnings: {warnings}";
        if (uiLock)
            return;
        ShowCategories();
        ignoreButton.Opacity = panel.ignoreDefLog ? 1 : .6f;
        // Errors come first (2), then warnings (1), figures (0) and the rest (-1) by name. The
        // lookup of the category relies on the panel adding a category with its field and never
        // removing it while such fields remain.
        fieldsRect.Refresh([
            .. panel
                .parameters.Values.Where(field => panel.categories[field.category])
                .OrderByDescending(field => Array.IndexOf(builtInCategories, field.category))
                .ThenBy(field => field.category, StringComparer.Ordinal)
                .ThenBy(field => field.name, StringComparer.Ordinal),
        ]);
    }

    void OpenTools()
    {
        // The sheet would otherwise cover the popup, because OnUpdate keeps moving it to the
        // front.
        Lock(true);
        UIMainController.Open<TestPopup>();
    }

    void ShowCategories()
    {
        // Replaces the buttons only if the categories have changed, because the user may just be pressing one of them.
        if (panel.categories.SequenceEqual(categories))
            return;
        // A copy, because the panel changes its dictionary in place and a shared reference would
        // always compare as equal.
        categories = [.. panel.categories];
        categoriesRect.DestroyChildren();
        // Runs opposite to the list: other categories come first (-1), errors last (2). The sort
        // is stable, so the others keep the dictionary's ordinal order.
        foreach (var (category, isVisible) in categories.OrderBy(category => Array.IndexOf(builtInCategories, category.Key)))
        {
            var button = categoriesRect.Add(CreateButton(category, () => panel.ToggleCategory(category)));
            button.Word.Style = button.Word.Style with { Colour = GetColorbyCategory(category), BottomColour = GetColorbyCategory(category) };
            button.Opacity = isVisible ? 1 : .5f;
        }
    }

    static KitSmallButton CreateButton(string word, Action clicked) => DeveloperFeature.Button(word, clicked, ControlWidth);
}
