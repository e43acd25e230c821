namespace Hopreel.Common.Ui.Hud;

/// <summary>
/// A row of counters that follow the player's balances while it is visible. Any other reward gets a temporary counter, which disappears some time after the
/// reward was counted. Of the rows of all open windows, the player sees only the frontmost.
/// </summary>
public sealed class UICurrencyController(float gap, Action<SoftCurrencyType>? onTap, params Goods[] shown) : CounterRow(gap)
{
    /// <summary>Seconds until a temporary counter disappears, counted from the last time that it changed or other code asked for it.</summary>
    const float TemporarySeconds = 6;

    const float FadeSeconds = .2f;

    /// <summary>The rows of all windows that are open, opening or closing, and of the HUD.</summary>
    static readonly PerRun<List<UICurrencyController>> activeRows = new(() => []);

    readonly Dictionary<Goods, UICurrencyItem> items = [];
    UIBaseWindow window = null!;

    /// <summary>How visible the row would be if no other row was in front of it, 0 to 1.</summary>
    float ownOpacity;

    /// <summary>The rows of all open windows and of the HUD, the frontmost last.</summary>
    public static IEnumerable<UICurrencyController> OpenRows =>
        activeRows.Value.Where(static row => row.window.IsWindowVisible()).OrderBy(static row => row.Order);

    /// <summary>Whether the whole row is hidden until a reward flies to it, and again some time after that.</summary>
    public bool IsTemporary { get; init; }

    /// <summary>A counter that is not in this row, but is updated together with the row.</summary>
    public UICurrencyItem OutsideCounter
    {
        init => items[Goods.Of(value.Type!.Value)] = value;
    }

    /// <summary>The places of goods that have one beside this row. While the row is in front, they fly there.</summary>
    public Dictionary<Goods, SceneObject> PlacesBeside { get; init; } = [];

    // Popups are deeper in the tree than the HUD, because they are its children. The last of them is in front.
    (int Depth, int SiblingIndex) Order => (window.Depth, window.SiblingIndex);

    bool IsInUse => items.Values.Any(static item => item.IsNeeded);

    bool IsFadingOut => IsTemporary && ownOpacity > 0 && !IsInUse;

    /// <summary>Creates the counters of a window. They lie exactly in front of the HUD's counters, which the window dims.</summary>
    public static UICurrencyController CreateForWindow(bool isTemporary = false) =>
        new(UIGameWindow.CountersGap, onTap: null, Goods.Coins, Goods.Carrots, Goods.Keys)
        {
            Anchor = Anchor.Top,
            Y = UIGameWindow.TopBarY,
            IsTemporary = isTemporary,
        };

    public UICurrencyItem GetCurrencyItem(SoftCurrencyType type) => GetItem(Goods.Of(type));

    /// <summary>Returns the counter of these goods. Adds a temporary one if the row has none.</summary>
    public UICurrencyItem GetItem(Goods goods)
    {
        AddUsualCounters();
        var item = GetOrAdd(goods);
        item.NeededUntil = App.Clock.Now + TemporarySeconds;
        return item;
    }

    /// <summary>Updates all counters. Also adds the counters of currencies that the player did not have before.</summary>
    public void UpdateCurrencysCount()
    {
        // A temporary row gets its counters with the first reward, because they would delay the opening of its window.
        if (!IsTemporary)
            AddUsualCounters();
        foreach (var item in items.Values)
            item.ShowBalance();
    }

    protected override void OnEnable()
    {
        window = GetInParents<UIBaseWindow>()!;
        activeRows.Value.Add(this);
        Opacity = ownOpacity = IsTemporary ? 0 : 1;
        var game = GameController.Instance;
        game.OnCurrencyChanged += OnCurrencyChanged;
        game.OnUpdateCurrencyChanged += UpdateCurrencysCount;
        game.HeartsChanged += OnHeartsChanged;
        UpdateCurrencysCount();
        // Forgets the temporary counters that were left when the window closed. Otherwise the player would see them disappear when the window opens again.
        foreach (var item in items.Values)
            item.NeededUntil = 0;
        RemoveOutdated();
        EndGlide();
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        if (IsTemporary)
            ownOpacity = Math.Clamp(ownOpacity + App.Clock.Delta / (IsInUse ? FadeSeconds : -FadeSeconds), 0, 1);
        RemoveOutdated();
    }

    // Late, because windows open and close during the updates.
    protected override void OnLateUpdate()
    {
        Opacity = ownOpacity;
        foreach (var row in activeRows.Value)
            if (row.Order.CompareTo(Order) > 0)
                Opacity *= 1 - row.ownOpacity * row.window.Opacity;
    }

    protected override void OnDisable()
    {
        activeRows.Value.Remove(this);
        if (GameController.Instance is not { } game)
            return;
        game.OnCurrencyChanged -= OnCurrencyChanged;
        game.OnUpdateCurrencyChanged -= UpdateCurrencysCount;
        game.HeartsChanged -= OnHeartsChanged;
    }

    static bool IsOwned(Goods goods) => goods.Currency is not { } type || GameController.Instance.HasCurrency(type);

    bool IsAlwaysShown(Goods goods) => shown.Contains(goods) && IsOwned(goods);

    bool IsNeeded(Goods goods, UICurrencyItem item) => IsAlwaysShown(goods) || (item.IsNeeded || IsFadingOut) && !IsReplaced(goods);

    // Whether the player sees the goods' place beside this row, so that the row needs no counter for them. No reward may be on its way to that counter.
    bool IsReplaced(Goods goods) =>
        PlacesBeside.ContainsKey(goods)
        && !UIMainController.Instance.IsBehind(window)
        && UIGameWindow.Instance is { TopContainerForFlyingTrans.Children.Count: 0 };

    UICurrencyItem GetOrAdd(Goods goods)
    {
        if (items.TryGetValue(goods, out var item))
            return item;
        item = items[goods] = new UICurrencyItem(goods) { Touchable = !IsTemporary };
        if (IsAlwaysShown(goods))
            Add(item);
        else
            Glide(() => Add(item));
        item.ShowBalance();
        if (onTap == null || goods.Currency is not { } type || !shown.Contains(goods))
            return item;
        item.ShowsPlus = true;
        item.Clicked += () => onTap(type);
        return item;
    }

    void AddUsualCounters()
    {
        foreach (var goods in shown.Where(IsOwned))
            GetOrAdd(goods);
    }

    void RemoveOutdated()
    {
        foreach (var (goods, item) in items)
        {
            if (item.Parent != this || IsNeeded(goods, item))
                continue;
            items.Remove(goods);
            Glide(item.Destroy);
        }
    }

    void OnCurrencyChanged(SoftCurrencyType type, ValueChangedArgs<int> change) => CountTo(Goods.Of(type), GameController.Instance.GetShownCurrency(type));

    void OnHeartsChanged(ValueChangedArgs<int> change) => CountTo(Goods.Hearts, change.New);

    void CountTo(Goods goods, int balance)
    {
        if (items.ContainsKey(goods) || IsTemporary && IsAlwaysShown(goods))
            GetItem(goods).CountTo(balance);
    }
}
