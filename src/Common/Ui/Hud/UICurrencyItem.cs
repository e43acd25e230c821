namespace Hopreel.Common.Ui.Hud;

/// <summary>One counter: icon, number and, where it can be tapped, a plus. Rewards fly to its icon.</summary>
public sealed class UICurrencyItem : Button
{
    /// <summary>Its width where there is room enough.</summary>
    public const float UsualWidth = 290;

    const float IconSide = 84, IconX = 26, CountedEachFrame = .12f;

    /// <summary>What the icon, the plus and the bare end take of it.</summary>
    const float BesideIcon = 68, BesidePlus = 62, BesideEnd = 24;

    /// <summary>So few carrots are soon gone.</summary>
    const int FewCarrots = 5;

    static readonly TextStyle few = Styles.Short(Styles.Number);

    readonly SceneObject plus;
    float held;
    int counted, goal;

    public UICurrencyItem(SoftCurrencyType type) : this(type.ToString(), Goods.Of(type).Icon) => Type = type;

    /// <param name="name">For finding it.</param>
    public UICurrencyItem(string name, string icon)
    {
        (Name, Width, Height) = (name, UsualWidth, 78);
        Add(new Image("kit/pill-counter") { Anchor = Anchor.Fill });
        Add(Words = new Caption("", Styles.Number) { Anchor = Anchor.Fill, Height = -16 });
        Add(Icon = new KitIcon(icon, IconSide) { Anchor = Anchor.Left, X = IconX });
        Add(plus = new Image("kit/button-plus") { Anchor = Anchor.Right, X = -26, Width = 74, Height = 74 });
        ShowsPlus = false;
    }

    /// <summary>None on the counter of hearts.</summary>
    public SoftCurrencyType? Type { get; }

    /// <summary>Where rewards fly to.</summary>
    public Image Icon { get; }

    /// <summary>The number, or whatever else stands beside the icon.</summary>
    public Caption Words { get; }

    public bool ShowsPlus
    {
        get => plus.Active;
        set
        {
            plus.Active = value;
            float right = value ? BesidePlus : BesideEnd;
            (Words.X, Words.Width) = ((BesideIcon - right) / 2, -BesideIcon - right);
        }
    }

    public void SetText(int value)
    {
        counted = goal = value;
        ShowCounted();
    }

    /// <summary>Runs up to a number; what is spent is gone at once.</summary>
    public void CountTo(int value)
    {
        if (value >= counted)
        {
            goal = value;
            return;
        }
        SetText(value);
        Words.ScaleFrom(1.3f, .25f).Ease(Ease.OutBack);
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
        Words.Text = Language.Number(counted);
        Words.Style = Type == SoftCurrencyType.Carrot && counted <= FewCarrots ? few : Styles.Number;
    }
}
