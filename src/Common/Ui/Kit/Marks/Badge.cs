namespace Hopreel.Common.Ui.Kit.Marks;

/// <summary>
/// A badge on an icon: "!" for one item, a number for more. The badge is red while there are presents that the player can collect with a tap and has not
/// looked at yet. Otherwise it has a muted colour. Only a few badges are red at a time: when one more turns red, the one that has been red for the longest
/// time stops being red.
/// </summary>
public sealed class Badge : SceneObject
{
    const int MaxNumber = 99,
        MaxRed = 3;
    const float CalmScale = .8f;

    static readonly PerRun<List<Badge>> redBadges = new(() => []);

    readonly Image face = new("kit/badge-calm") { Anchor = Anchor.Fill };
    readonly Label number = new("!", Styles.Number with { Size = 32, OutlineColour = Styles.Brown });

    /// <summary>
    /// The badge turns red if there are more presents than this. <see cref="int.MaxValue"/> from the time the player looks until the next count.
    /// </summary>
    int seenPresents;

    public Badge()
        : base("Badge")
    {
        Add(face, number);
        (Width, Height) = (62, 58);
        Active = false;
    }

    public bool IsRed => redBadges.Value.Contains(this);

    /// <param name="news">How many items there are besides presents, such as news and offers.</param>
    public void ShowCount(int presents, int news = 0)
    {
        int count = presents + news;
        Active = count > 0;
        number.Text =
            count == 1 ? "!"
            : count > MaxNumber ? $"{MaxNumber}+"
            : count.ToString();
        Width = Math.Max(62, number.PreferredSize.X + 36);
        bool hasNewPresents = presents > seenPresents;
        if (!hasNewPresents)
            seenPresents = presents;
        if (hasNewPresents != IsRed)
            SetRed(hasNewPresents);
    }

    /// <summary>Call this when the player looks at the items. The badge is not red again until there are more presents.</summary>
    public void MarkAsSeen() => seenPresents = int.MaxValue;

    protected override void OnDisable() => SetRed(false);

    void SetRed(bool isRed)
    {
        if (!isRed)
            redBadges.Value.Remove(this);
        else
        {
            if (redBadges.Value is { Count: MaxRed } all)
            {
                all[0].MarkAsSeen();
                all[0].SetRed(false);
            }
            redBadges.Value.Add(this);
        }
        face.Picture = App.Art.Get(isRed ? "kit/badge-number" : "kit/badge-calm");
        face.Scale = number.Scale = isRed ? 1 : CalmScale;
    }
}
