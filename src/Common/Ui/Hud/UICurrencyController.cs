namespace Hopreel.Common.Ui.Hud;

/// <summary>
/// A row of counters that follow the player's balances while it is visible. Any other reward gets a temporary counter, which disappears some time after the
/// reward was counted. Of the rows of all open windows, the player sees only the frontmost.
/// </summary>
public sealed class UICurrencyController(float gap, Action<SoftCurrencyType>? onTap, params Goods[] shown) : Row(gap)
{
    /// <summary>Seconds until a temporary counter disappears, counted from the last time that it changed or other code asked for it.</summary>
    const float TemporarySeconds = 6;

    const float FadeSeconds = .2f,
        GlideSeconds = .35f;

    /// <summary>The rows of all windows that are open, opening or closing, and of the HUD.</summary>
    static readonly PerRun<List<UICurrencyController>> activeRows = new(() => []);

    readonly Dictionary<Goods, UICurrencyItem> items = [];
    UIBaseWindow window = null!;

    /// <summary>How visible the row would be if no other row was in front of it, 0 to 1.</summary>
    float ownOpacity;

    /// <summary>How far the counters still are from their places. They glide there when a temporary counter appears or disappears.</summary>
    Spring glide;

    /// <summary>The width available for all counters together.</summary>
    public float TotalWidth { get; init; } = Screen.CanvasWidth - 60;

    /// <summary>Whether the whole row is hidden until a reward flies to it, and again some time after that.</summary>
    public bool IsTemporary { get; init; }

    /// <summary>A counter that is not in this row, but is updated together with the row.</summary>
    public UICurrencyItem OutsideCounter
    {
        init => items[Goods.Of(value.Type!.Value)] = value;
    }

    /// <summary>The places of goods that have one beside this row. While the row is in front, they fly there.</summary>
    public Dictionary<Goods, SceneObject> PlacesBeside { get; init; } = [];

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
        // Forgets the temporary counters that were left when the window closed. Otherwise the player would see them disappear when the window opens again.
        foreach (var item in items.Values)
            item.NeededUntil = 0;
        // Windows such as the terms of use open before there is a game.
        if (GameController.Instance is not { } game)
            return;
        game.OnCurrencyChanged += OnCurrencyChanged;
        game.OnUpdateCurrencyChanged += UpdateCurrencysCount;
        game.HeartsChanged += OnHeartsChanged;
        UpdateCurrencysCount();
        RemoveOutdated();
        glide = default;
        RequestLayout();
    }

    protected override void OnUpdate()
    {
        if (glide.Step(0, GlideSeconds, bounce: 0, App.Clock.Delta))
            RequestLayout();
        if (IsTemporary)
            ownOpacity = Math.Clamp(ownOpacity + App.Clock.Delta / (IsInUse ? FadeSeconds : -FadeSeconds), 0, 1);
        RemoveOutdated();
    }

    // Late, because windows open and close during the updates.
    protected override void OnLateUpdate()
    {
        Opacity = ownOpacity;
        foreach (var row in activeRows.Value)
            if (row.IsInFrontOf(this))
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

    // Makes the counters narrower if there are many, so that none is pushed off the screen. Counters with longer texts are then wider than others.
    protected override Vector2 Measure(List<SceneObject> counters)
    {
        float room = TotalWidth - Gap * (counters.Count - 1),
            roomForTexts = room - UICurrencyItem.MinWidth * counters.Count,
            texts = counters.Sum(TextWidthOf);
        bool isRoomy = room >= UICurrencyItem.DefaultWidth * counters.Count;
        foreach (var counter in counters)
            counter.Width = isRoomy
                ? UICurrencyItem.DefaultWidth
                : Math.Min(UICurrencyItem.DefaultWidth, UICurrencyItem.MinWidth + roomForTexts * TextWidthOf(counter) / texts);
        return base.Measure(counters);
    }

    protected override void Place(List<SceneObject> counters, Vector2 room)
    {
        base.Place(counters, room);
        foreach (var counter in counters)
            counter.X += glide.Value;
    }

    // Returns about how wide the text of a counter can be. Coins go into the millions, and times can include hours.
    static float TextWidthOf(SceneObject counter) =>
        ((UICurrencyItem)counter).Type switch
        {
            SoftCurrencyType.Coins or null => 150,
            SoftCurrencyType.Carrot => 80,
            _ => 60,
        };

    bool IsInUse => items.Values.Any(static item => item.IsNeeded);

    bool IsFadingOut => IsTemporary && ownOpacity > 0 && !IsInUse;

    // Popups are deeper in the tree than the HUD, because they are its children. The last of them is in front.
    bool IsInFrontOf(UICurrencyController other) => (window.Depth, window.SiblingIndex).CompareTo((other.window.Depth, other.window.SiblingIndex)) > 0;

    bool IsNeeded(Goods goods, UICurrencyItem item) => IsAlwaysShown(goods) || (item.IsNeeded || IsFadingOut) && !IsReplaced(goods);

    // Whether the player sees the goods' place beside this row, so that the row needs no counter for them. No reward may be on its way to that counter.
    bool IsReplaced(Goods goods) =>
        PlacesBeside.ContainsKey(goods)
        && !UIMainController.Instance.IsBehind(window)
        && UIGameWindow.Instance is { TopContainerForFlyingTrans.Children.Count: 0 };

    bool IsAlwaysShown(Goods goods) => shown.Contains(goods) && IsOwned(goods);

    static bool IsOwned(Goods goods) => goods.Currency is not { } type || GameController.Instance.HasCurrency(type);

    float LeftEnd => Children.Count > 0 ? Children[0].LocalPosition.X - Children[0].Width / 2 : 0;

    UICurrencyItem GetOrAdd(Goods goods)
    {
        if (items.TryGetValue(goods, out var item))
            return item;
        item = items[goods] = new UICurrencyItem(goods) { Touchable = !IsTemporary };
        if (IsAlwaysShown(goods))
            Add(item);
        else
            Change(() => Add(item));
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
            Change(item.Destroy);
        }
    }

    // Adds or removes a temporary counter. The others glide to their new places, because a reward may be flying to them.
    void Change(Action change)
    {
        // Several counters may change in the same frame.
        Arrange();
        float before = LeftEnd;
        change();
        Arrange();
        glide.Value += before - LeftEnd;
        RequestLayout();
    }

    void OnCurrencyChanged(SoftCurrencyType type, ValueChangedArgs<int> change) => CountTo(Goods.Of(type), GameController.Instance.GetShownCurrency(type));

    void OnHeartsChanged(ValueChangedArgs<int> change) => CountTo(Goods.Hearts, change.New);

    void CountTo(Goods goods, int balance)
    {
        if (items.ContainsKey(goods) || IsTemporary && IsAlwaysShown(goods))
            GetItem(goods).CountTo(balance);
    }
}
