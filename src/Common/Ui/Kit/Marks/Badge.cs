namespace Hopreel.Common.Ui.Kit.Marks;

/// <summary>
/// A badge on an icon: "!" for one item, a number for more. It is red while there are presents that the player can collect with a tap and has not
/// looked at yet. Otherwise it has a muted colour. Only a few badges are red at a time: another one replaces the oldest.
/// </summary>
public sealed class Badge : SceneObject
{
    const int Most = 99, MostBurning = 3;
    const float CalmScale = .8f;

    static readonly PerRun<List<Badge>> burning = new(() => []);

    readonly Image face = new("kit/badge-calm") { Anchor = Anchor.Fill };
    readonly Label number = new("!", Styles.Number with { Size = 32, OutlineColour = Styles.Brown });

    /// <summary>How many presents there were when the player last looked.</summary>
    int known;

    public Badge() : base("Badge")
    {
        Add(face, number);
        (Width, Height) = (62, 58);
        Active = false;
    }

    /// <summary>Whether the badge is red.</summary>
    public bool Burns => burning.Value.Contains(this);

    /// <param name="others">How many other items there are, such as news and offers.</param>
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

    /// <summary>Call this when the player looks at the items. The badge is not red again until there are more presents.</summary>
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
