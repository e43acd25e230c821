namespace Hopreel.Common.Ui.Kit.Panels;

/// <summary>A violet ribbon with a golden title. It becomes wider for a long title, up to a limit.</summary>
public sealed class Ribbon : SceneObject
{
    const float Tails = 132,
        MinWidth = 560,
        MaxWidth = 760;

    readonly Image band;
    KitName? name;

    public Ribbon(string titleKey)
        : base("Ribbon")
    {
        (Width, Height) = (MinWidth, 190);
        Add(band = new Image("kit/ribbon") { Anchor = Anchor.Fill });
        Add(
            Title = new Caption(titleKey, Styles.Title)
            {
                Anchor = Anchor.Fill,
                Y = 22,
                Width = -2 * Tails,
                Height = -60,
            }
        );
    }

    public Caption Title { get; }

    /// <summary>Shows a name that a player has typed, cut to fit the ribbon.</summary>
    public void ShowName(string text)
    {
        name ??= new(MaxWidth - 2 * Tails, Styles.Title);
        name.Show(text);
        Title.Text = name.Text;
    }

    /// <summary>Makes the ribbon red, for an action that cannot be undone.</summary>
    public bool IsWarning
    {
        set => band.Picture = App.Art.Get(value ? "kit/ribbon-red" : "kit/ribbon");
    }

    protected override void OnUpdate() => Width = Math.Clamp(Title.PreferredSize.X + 2 * Tails + 40, MinWidth, MaxWidth);
}
