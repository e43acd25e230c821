namespace Hopreel.Game.Ui.Hud;

/// <summary>One counter: icon, number and, where it can be tapped, a plus. Rewards fly to its icon.</summary>
public sealed class UICurrencyItem : Button
{
    /// <summary>Its width where there is room enough.</summary>
    public const float UsualWidth = 290;

    const float IconSide = 84, CountedEachFrame = .12f;

    /// <summary>So few carrots are soon gone.</summary>
    const int FewCarrots = 5;

    static readonly TextStyle few = Styles.Short(Styles.Number);

    readonly Label text;
    readonly SceneObject plus;
    float held;
    int counted, goal;

    public UICurrencyItem(SoftCurrencyType type) : this(type.ToString(), Goods.Of(type).Icon) => Type = type;

    /// <param name="name">For finding it.</param>
    public UICurrencyItem(string name, string icon)
    {
        (Name, Width, Height) = (name, UsualWidth, 78);
        Add(new Image("kit/pill-counter") { Anchor = Anchor.Fill });
        Add(text = new Label("0", Styles.Number) { Anchor = Anchor.Fill, X = 8, Width = -140, Height = -16 });
        Add(Icon = new KitIcon(icon, IconSide) { Anchor = Anchor.Left, X = 26 });
        Add(plus = new Image("kit/button-plus") { Anchor = Anchor.Right, X = -26, Width = 74, Height = 74, Active = false });
    }

    /// <summary>None on the counter of hearts.</summary>
    public SoftCurrencyType? Type { get; }

    /// <summary>Where rewards fly to.</summary>
    public Image Icon { get; }

    public bool ShowsPlus
    {
        get => plus.Active;
        set => plus.Active = value;
    }

    public void SetText(int value)
    {
        counted = goal = value;
        ShowCounted();
    }

    public void SetText(string value) => text.Text = value;

    /// <summary>Runs up to a number; what is spent is gone at once.</summary>
    public void CountTo(int value)
    {
        if (value >= counted)
        {
            goal = value;
            return;
        }
        SetText(value);
        text.ScaleFrom(1.3f, .25f).Ease(Ease.OutBack);
    }

    /// <summary>Lets it wait before it runs up, for what is on its way to it.</summary>
    public void HoldFor(float seconds) => held = seconds;

    /// <summary>The number that it shows, or runs up to.</summary>
    public int GetTextValue() => goal;

    public void PlayCoinHittedAnimation()
    {
        Icon.KillTweens();
        Icon.ScaleFrom(1.18f, .28f).Ease(Ease.OutQuad).Unscaled();
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        if (held > 0) held -= App.Clock.Delta;
        else if (counted != goal) Count();
    }

    // Fast while much is missing, and one by one at the end.
    void Count()
    {
        counted += Math.Max(1, (int)((goal - counted) * CountedEachFrame));
        ShowCounted();
    }

    void ShowCounted()
    {
        SetText(Language.Number(counted));
        text.Style = Type == SoftCurrencyType.Carrot && counted <= FewCarrots ? few : Styles.Number;
    }
}
