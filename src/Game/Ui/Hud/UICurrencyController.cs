namespace Hopreel.Game.Ui.Hud;

/// <summary>A bar of counters that follow the balances while it is on screen. Counters that a reward needs are made on the spot.</summary>
public sealed class UICurrencyController(float gap, Action<SoftCurrencyType>? onTap, params SoftCurrencyType[] shown) : Row(gap)
{
    /// <summary>What the canvas has for all of them.</summary>
    const float Room = Screen.CanvasWidth - 60;

    readonly Dictionary<SoftCurrencyType, UICurrencyItem> items = [];

    public UICurrencyItem GetCurrencyItem(SoftCurrencyType type)
    {
        if (items.TryGetValue(type, out var item)) return item;
        item = Add(items[type] = new UICurrencyItem(type));
        // Something may fly there from now on.
        Arrange();
        item.SetText(GameController.Instance?.GetCurrency(type) ?? 0);
        if (onTap == null || !shown.Contains(type)) return item;
        item.ShowsPlus = true;
        item.Clicked += () => onTap(type);
        return item;
    }

    /// <summary>Shows every balance anew, also of what the player has come by since.</summary>
    public void UpdateCurrencysCount()
    {
        if (GameController.Instance is not { } game) return;
        foreach (var type in shown)
            if (game.HasCurrency(type)) GetCurrencyItem(type);
        foreach (var (type, item) in items) item.SetText(game.GetCurrency(type));
    }

    protected override void OnEnable()
    {
        if (GameController.Instance is not { } game) return;
        game.OnCurrencyChanged += OnCurrencyChanged;
        game.OnUpdateCurrencyChanged += UpdateCurrencysCount;
        UpdateCurrencysCount();
    }

    protected override void OnDisable()
    {
        if (GameController.Instance is not { } game) return;
        game.OnCurrencyChanged -= OnCurrencyChanged;
        game.OnUpdateCurrencyChanged -= UpdateCurrencysCount;
    }

    // Many counters get narrower, so that none is pushed off the screen.
    protected override Vector2 Measure(List<SceneObject> counters)
    {
        foreach (var counter in counters) counter.Width = Math.Min(UICurrencyItem.UsualWidth, (Room + Gap) / counters.Count - Gap);
        return base.Measure(counters);
    }

    void OnCurrencyChanged(SoftCurrencyType type, ValueChangedArgs<int> change)
    {
        if (items.TryGetValue(type, out var item)) item.CountTo(change.New);
    }
}
