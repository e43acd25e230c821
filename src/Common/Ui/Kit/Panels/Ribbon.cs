namespace Hopreel.Common.Ui.Kit.Panels;

/// <summary>A violet ribbon with a golden word on it, as long as the word needs.</summary>
public sealed class Ribbon : SceneObject
{
    const float Tails = 132, Least = 560, Most = 760;

    readonly Image band;
    KitName? name;

    public Ribbon(string titleKey) : base("Ribbon")
    {
        (Width, Height) = (Least, 190);
        Add(band = new Image("kit/ribbon") { Anchor = Anchor.Fill });
        Add(Title = new Caption(titleKey, Styles.Title) { Anchor = Anchor.Fill, Y = 22, Width = -2 * Tails, Height = -60 });
    }

    public Caption Title { get; }

    /// <summary>Shows what a player has called himself or his clan, cut to its length.</summary>
    public void ShowName(string text)
    {
        name ??= new(Most - 2 * Tails, Styles.Title);
        name.Show(text);
        Title.Text = name.Text;
    }

    /// <summary>Red in place of violet, for what cannot be undone.</summary>
    public bool Warns
    {
        set => band.Picture = App.Art.Get(value ? "kit/ribbon-red" : "kit/ribbon");
    }

    protected override void OnUpdate() => Width = Math.Clamp(Title.PreferredSize.X + 2 * Tails + 40, Least, Most);
}
