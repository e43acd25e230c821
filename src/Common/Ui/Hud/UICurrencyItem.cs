namespace Hopreel.Common.Ui.Hud;

/// <summary>A counter: an icon, a number and, if a tap can bring more, a plus. Rewards fly to its icon.</summary>
public sealed class UICurrencyItem : Button
{
    /// <summary>The width of a counter if there is enough room for it.</summary>
    public const float DefaultWidth = 290;

    /// <summary>The width of a counter without a text and a plus.</summary>
    public const float MinWidth = BesideIcon + BesideEnd;

    const float IconSide = 84,
        IconX = 26,
        CountedSharePerFrame = .12f;

    /// <summary>Width at the left end of the counter that is reserved for the icon.</summary>
    const float BesideIcon = 68;

    /// <summary>Width at the right end of the counter that is reserved for the plus, if the counter shows one.</summary>
    const float BesidePlus = 62;

    /// <summary>Width of the empty margin at the right end of the counter, if the counter shows no plus.</summary>
    const float BesideEnd = 24;

    /// <summary>With this many carrots or fewer, the number is red.</summary>
    const int MaxCarrotsInRed = 5;

    static readonly TextStyle redNumber = Styles.InRed(Styles.Number);

    readonly Goods? goods;
    readonly SceneObject plus;
    float countingDelay;
    int shownValue,
        targetValue,
        delayedAmount;

    public UICurrencyItem(Goods goods)
        : this(goods.Currency?.ToString() ?? goods.Name, goods.Icon)
    {
        this.goods = goods;
        if (goods.Effect is { } effect)
            Words.AddComponent(new Countdown(() => effect(GameController.Instance) is { IsRunning: true } running ? running.SecondsLeft : null));
    }

    /// <param name="name">Name of this object, by which other code finds the counter.</param>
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

    /// <summary>The currency that this counter shows. Null for hearts and timed effects, because they are not currencies.</summary>
    public SoftCurrencyType? Type => goods?.Currency;

    /// <summary>When the counter disappears if it is a temporary one, in seconds of the game's clock.</summary>
    internal double NeededUntil { private get; set; }

    internal bool IsNeeded => App.Clock.Now < NeededUntil;

    /// <summary>The counter's icon. Rewards fly to it.</summary>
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

    /// <summary>Shows at once how much the player has. A timed effect's counter does so by itself.</summary>
    public void ShowBalance()
    {
        var game = GameController.Instance;
        if (Type is { } type)
            SetText(game.GetShownCurrency(type));
        else if (goods == Goods.Hearts)
            SetText(game.GetHearts());
    }

    public void SetText(int value)
    {
        (shownValue, targetValue, delayedAmount) = (value, value, 0);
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

    /// <summary>
    /// Delays counting up to the present balance for some seconds, until a reward has arrived. What the player gets meanwhile is counted at once.
    /// </summary>
    public void DelayCounting(float seconds) => (countingDelay, delayedAmount) = (seconds, targetValue - shownValue);

    /// <summary>Returns the value that the counter shows or, while it is counting up, the value that it will reach.</summary>
    public int GetTextValue() => targetValue;

    public void PlayCoinHittedAnimation()
    {
        Icon.KillTweens();
        Icon.ScaleFrom(1.18f, .28f).Ease(Ease.OutQuad).Unscaled();
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        countingDelay -= App.Clock.Delta;
        int value = countingDelay > 0 ? targetValue - delayedAmount : targetValue;
        if (shownValue < value)
            CountTowards(value);
    }

    // Counts fast while the difference is large, and one by one at the end.
    void CountTowards(int value)
    {
        shownValue += Math.Max(1, (int)((value - shownValue) * CountedSharePerFrame));
        ShowCounted();
    }

    void ShowCounted()
    {
        Words.Text = Language.FormatNumber(shownValue);
        Words.Style = Type == SoftCurrencyType.Carrot && shownValue <= MaxCarrotsInRed ? redNumber : Styles.Number;
    }
}
