namespace Hopreel.Common.Ui.Hud;

/// <summary>
/// A bar of counters that follow the balances while it is on screen. What else a reward needs is made on the spot, and goes
/// when the reward has been counted.
/// </summary>
public sealed class UICurrencyController(float gap, Action<SoftCurrencyType>? onTap, params SoftCurrencyType[] shown) : Row(gap)
{
    /// <summary>Seconds that a counter stays which only a reward has brought.</summary>
    const float GuestTime = 6;

    readonly Dictionary<SoftCurrencyType, UICurrencyItem> items = [];
    double guestsLeaveAt;

    /// <summary>What there is for all of them.</summary>
    public float Room { get; init; } = Screen.CanvasWidth - 60;

    /// <summary>A counter that stands elsewhere and follows its balance with the others.</summary>
    public UICurrencyItem Beside
    {
        init => items[value.Type!.Value] = value;
    }

    /// <summary>For windows that rewards fly out of: right in front of the map's dimmed counters.</summary>
    public static UICurrencyController InFront() =>
        new(UIGameWindow.CountersGap, onTap: null, SoftCurrencyType.Coins, SoftCurrencyType.Carrot, SoftCurrencyType.Keys) { Anchor = Anchor.Top, Y = UIGameWindow.TopBarY };

    public UICurrencyItem GetCurrencyItem(SoftCurrencyType type)
    {
        guestsLeaveAt = App.Clock.Now + GuestTime;
        if (items.TryGetValue(type, out var item)) return item;
        item = Add(items[type] = new UICurrencyItem(type));
        // Something may fly there from now on.
        Arrange();
        item.SetText(GameController.Instance!.GetCurrency(type));
        if (onTap == null || !shown.Contains(type)) return item;
        item.ShowsPlus = true;
        item.Clicked += () => onTap(type);
        return item;
    }

    /// <summary>Shows every balance anew, also of what the player has come by since.</summary>
    public void UpdateCurrencysCount()
    {
        var game = GameController.Instance!;
        foreach (var type in shown)
            if (game.HasCurrency(type)) GetCurrencyItem(type);
        foreach (var (type, item) in items) item.SetText(game.GetCurrency(type));
    }

    protected override void OnEnable()
    {
        var game = GameController.Instance!;
        game.OnCurrencyChanged += OnCurrencyChanged;
        game.OnUpdateCurrencyChanged += UpdateCurrencysCount;
        UpdateCurrencysCount();
    }

    protected override void OnUpdate()
    {
        if (App.Clock.Now < guestsLeaveAt) return;
        foreach (var (type, item) in items)
        {
            if (shown.Contains(type) || item.Parent != this) continue;
            items.Remove(type);
            item.Destroy();
            return;
        }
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
        float room = Room - Gap * (counters.Count - 1), shares = counters.Sum(ShareOf);
        bool isRoomy = room >= UICurrencyItem.UsualWidth * counters.Count;
        foreach (var counter in counters)
            counter.Width = isRoomy ? UICurrencyItem.UsualWidth : Math.Min(UICurrencyItem.UsualWidth, room * ShareOf(counter) / shares);
        return base.Measure(counters);
    }

    // Coins go into the millions, and of hearts and keys there are a few.
    static float ShareOf(SceneObject counter) => ((UICurrencyItem)counter).Type switch
    {
        SoftCurrencyType.Coins => 1.25f,
        SoftCurrencyType.Carrot => 1,
        _ => .875f,
    };

    void OnCurrencyChanged(SoftCurrencyType type, ValueChangedArgs<int> change)
    {
        if (!items.TryGetValue(type, out var item)) return;
        item.CountTo(change.New);
        guestsLeaveAt = App.Clock.Now + GuestTime;
    }
}
