namespace Hopreel.Common.Ui.Hud;

/// <summary>A counter: an icon, a number and, if a tap can bring more, a plus. Rewards fly to its icon.</summary>
public sealed class UICurrencyItem : Button
{
    /// <summary>The width where there is enough room.</summary>
    public const float DefaultWidth = 290;

    const float IconSide = 84,
        IconX = 26,
        CountedSharePerFrame = .12f;

    /// <summary>The width taken by the icon, and at the other end by the plus or by an empty margin.</summary>
    const float BesideIcon = 68,
        BesidePlus = 62,
        BesideEnd = 24;

    /// <summary>With this many carrots or fewer, the number is red.</summary>
    const int MaxCarrotsInRed = 5;

    static readonly TextStyle redNumber = Styles.InRed(Styles.Number);

    readonly SceneObject plus;
    float countingDelay;
    int shownValue,
        targetValue;

    public UICurrencyItem(SoftCurrencyType type)
        : this(type.ToString(), Goods.Of(type).Icon) => Type = type;

    /// <param name="name">Name of the object, by which it can be found.</param>
    public UICurrencyItem(string name, string icon)
    {
        (Name, Width, Height) = (name, DefaultWidth, 78);
        Add(new Image("kit/pill-counter") { Anchor = Anchor.Fill });
        Add(Words = new Caption("", Styles.Number) { Anchor = Anchor.Fill, Height = -16 });
        Add(Icon = new KitIcon(icon, IconSide) { Anchor = Anchor.Left, X = IconX });
        Add(
            plus = new Image("kit/button-plus")
            {
                Anchor = Anchor.Right,
                X = -26,
                Width = 74,
                Height = 74,
            }
        );
        ShowsPlus = false;
    }

    /// <summary>Null for the counter of hearts.</summary>
    public SoftCurrencyType? Type { get; }

    /// <summary>Where rewards fly to.</summary>
    public Image Icon { get; }

    /// <summary>The number, or another text beside the icon.</summary>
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
        shownValue = targetValue = value;
        ShowCounted();
    }

    /// <summary>Counts up to a new value. A lower value is shown at once.</summary>
    public void CountTo(int value)
    {
        if (value >= shownValue)
        {
            targetValue = value;
            return;
        }
        SetText(value);
        Words.ScaleFrom(1.3f, .25f).Ease(Ease.OutBack);
    }

    /// <summary>Delays counting up until a reward has arrived.</summary>
    public void DelayCounting(float seconds) => countingDelay = seconds;

    /// <summary>The value that it shows, or is counting up to.</summary>
    public int GetTextValue() => targetValue;

    public void PlayCoinHittedAnimation()
    {
        Icon.KillTweens();
        Icon.ScaleFrom(1.18f, .28f).Ease(Ease.OutQuad).Unscaled();
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        if (countingDelay > 0)
            countingDelay -= App.Clock.Delta;
        else if (shownValue != targetValue)
            Count();
    }

    // Counts fast while the difference is large, and one by one at the end.
    void Count()
    {
        shownValue += Math.Max(1, (int)((targetValue - shownValue) * CountedSharePerFrame));
        ShowCounted();
    }

    void ShowCounted()
    {
        Words.Text = Language.FormatNumber(shownValue);
        Words.Style = Type == SoftCurrencyType.Carrot && shownValue <= MaxCarrotsInRed ? redNumber : Styles.Number;
    }
}
