namespace Hopreel.Common.Ui.Hud;

/// <summary>
/// A row of counters that follow the player's balances while it is visible. A reward in another currency gets a temporary counter, which disappears
/// some time after the reward was counted.
/// </summary>
public sealed class UICurrencyController(float gap, Action<SoftCurrencyType>? onTap, params SoftCurrencyType[] shown) : Row(gap)
{
    /// <summary>Seconds until temporary counters disappear, counted from the last time that a counter changed or other code asked for one.</summary>
    const float TemporarySeconds = 6;

    readonly Dictionary<SoftCurrencyType, UICurrencyItem> items = [];
    double temporaryUntil;

    /// <summary>The width available for all counters together.</summary>
    public float TotalWidth { get; init; } = Screen.CanvasWidth - 60;

    /// <summary>A counter that is not in this row, but is updated together with the row.</summary>
    public UICurrencyItem OutsideCounter
    {
        init => items[value.Type!.Value] = value;
    }

    /// <summary>
    /// Creates the counters of a window that gives rewards. They lie exactly in front of the HUD's counters, which the window dims.
    /// </summary>
    public static UICurrencyController CreateForWindow() =>
        new(UIGameWindow.CountersGap, onTap: null, SoftCurrencyType.Coins, SoftCurrencyType.Carrot, SoftCurrencyType.Keys)
        {
            Anchor = Anchor.Top,
            Y = UIGameWindow.TopBarY,
        };

    public UICurrencyItem GetCurrencyItem(SoftCurrencyType type)
    {
        temporaryUntil = App.Clock.Now + TemporarySeconds;
        if (items.TryGetValue(type, out var item))
            return item;
        item = Add(items[type] = new UICurrencyItem(type));
        // A reward may fly to the new counter at once, so the counter needs its position now.
        Arrange();
        item.SetText(GameController.Instance.GetCurrency(type));
        if (onTap == null || !shown.Contains(type))
            return item;
        item.ShowsPlus = true;
        item.Clicked += () => onTap(type);
        return item;
    }

    /// <summary>Updates all counters. Also adds the counters of currencies that the player did not have before.</summary>
    public void UpdateCurrencysCount()
    {
        var game = GameController.Instance;
        foreach (var type in shown)
            if (game.HasCurrency(type))
                GetCurrencyItem(type);
        foreach (var (type, item) in items)
            item.SetText(game.GetCurrency(type));
    }

    protected override void OnEnable()
    {
        var game = GameController.Instance;
        game.OnCurrencyChanged += OnCurrencyChanged;
        game.OnUpdateCurrencyChanged += UpdateCurrencysCount;
        UpdateCurrencysCount();
    }

    protected override void OnUpdate()
    {
        if (App.Clock.Now < temporaryUntil)
            return;
        foreach (var (type, item) in items)
        {
            if (shown.Contains(type) && GameController.Instance.HasCurrency(type) || item.Parent != this)
                continue;
            items.Remove(type);
            item.Destroy();
            return;
        }
    }

    protected override void OnDisable()
    {
        if (GameController.Instance is not { } game)
            return;
        game.OnCurrencyChanged -= OnCurrencyChanged;
        game.OnUpdateCurrencyChanged -= UpdateCurrencysCount;
    }

    // Makes the counters narrower if there are many, so that none is pushed off the screen.
    protected override Vector2 Measure(List<SceneObject> counters)
    {
        float room = TotalWidth - Gap * (counters.Count - 1),
            shares = counters.Sum(ShareOf);
        bool isRoomy = room >= UICurrencyItem.DefaultWidth * counters.Count;
        foreach (var counter in counters)
            counter.Width = isRoomy ? UICurrencyItem.DefaultWidth : Math.Min(UICurrencyItem.DefaultWidth, room * ShareOf(counter) / shares);
        return base.Measure(counters);
    }

    // Returns the relative width of a counter. The counter of coins is the widest, because coins go into the millions.
    static float ShareOf(SceneObject counter) =>
        ((UICurrencyItem)counter).Type switch
        {
            SoftCurrencyType.Coins => 1.25f,
            SoftCurrencyType.Carrot => 1,
            _ => .875f,
        };

    void OnCurrencyChanged(SoftCurrencyType type, ValueChangedArgs<int> change)
    {
        if (!items.TryGetValue(type, out var item))
            return;
        item.CountTo(change.New);
        temporaryUntil = App.Clock.Now + TemporarySeconds;
    }
}
