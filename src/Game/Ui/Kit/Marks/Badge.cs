namespace Hopreel.Game.Ui.Kit.Marks;

/// <summary>A red mark on an icon: "!" for one thing that waits, the number for more.</summary>
public class Badge : SceneObject
{
    const int Most = 99;

    readonly Label number;

    public Badge() : base("Badge")
    {
        Add(new Image("kit/badge-number") { Anchor = Anchor.Fill });
        number = Add(new Label("!", Styles.Number with { Size = 32, OutlineColour = Styles.Brown }));
        (Width, Height) = (62, 58);
        Active = false;
    }

    public virtual void ShowCount(int count)
    {
        Active = count > 0;
        number.Text = count == 1 ? "!" : count > Most ? $"{Most}+" : count.ToString();
        Width = Math.Max(62, number.PreferredSize.X + 36);
    }
}
