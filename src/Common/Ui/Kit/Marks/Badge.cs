namespace Hopreel.Common.Ui.Kit.Marks;

/// <summary>
/// A mark on an icon: "!" for one thing that waits there, the number for more. It burns red only for presents, which are the player's for a tap, until he has
/// looked; then it is calm until more wait. All else is counted calmly. Few burn at a time: one more lets that which has burned longest calm down.
/// </summary>
public sealed class Badge : SceneObject
{
    const int Most = 99, MostBurning = 3;
    const float CalmScale = .8f;

    static readonly PerRun<List<Badge>> burning = new(() => []);

    readonly Image face = new("kit/badge-calm") { Anchor = Anchor.Fill };
    readonly Label number = new("!", Styles.Number with { Size = 32, OutlineColour = Styles.Brown });

    /// <summary>So many presents waited there when the player looked.</summary>
    int known;

    public Badge() : base("Badge")
    {
        Add(face, number);
        (Width, Height) = (62, 58);
        Active = false;
    }

    public bool Burns => burning.Value.Contains(this);

    /// <param name="others">News, offers and whatever else there is.</param>
    public void ShowCount(int presents, int others = 0)
    {
        int count = presents + others;
        Active = count > 0;
        number.Text = count == 1 ? "!" : count > Most ? $"{Most}+" : count.ToString();
        Width = Math.Max(62, number.PreferredSize.X + 36);
        bool calls = presents > known;
        if (!calls) known = presents;
        if (calls != Burns) Burn(calls);
    }

    /// <summary>The player looks at what waits.</summary>
    public void Look() => known = int.MaxValue;

    protected override void OnDisable() => Burn(false);

    void Burn(bool burns)
    {
        if (!burns) burning.Value.Remove(this);
        else
        {
            if (burning.Value is { Count: MostBurning } all)
            {
                all[0].Look();
                all[0].Burn(false);
            }
            burning.Value.Add(this);
        }
        face.Picture = App.Art.Get(burns ? "kit/badge-number" : "kit/badge-calm");
        face.Scale = number.Scale = burns ? 1 : CalmScale;
    }
}
