namespace Hopreel.Game.Slot.Wins;

/// <summary>The panel below the reels. Before a spin, it wishes the player good luck. After the spin, it shows what the player has won.</summary>
public sealed class WinPanel : Label, ILocalize
{
    /// <summary>Seconds between two ticking sounds while the amount counts up.</summary>
    const float TickInterval = .07f;

    /// <summary>Number of texts for lost spins: "Slot.Lost.1" and so on.</summary>
    const int LostTexts = 3;

    int shown;
    double nextTick;

    public WinPanel()
        : base(Language.Get("Slot.GoodLuck"), Styles.Title) => (Width, Height) = (560, 90);

    public void OnLanguageSwitch() => WishLuck();

    public void WishLuck()
    {
        this.KillTweens();
        (Scale, shown) = (1, 0);
        Text = Language.Get(GameController.Instance.TimedRainbow.IsRunning ? "Slot.RainbowLuck" : "Slot.GoodLuck");
    }

    /// <summary>Replaces the wish for a rainbow if the rainbow has ended since.</summary>
    public void UpdateWish()
    {
        if (Text == Language.Get("Slot.RainbowLuck"))
            WishLuck();
    }

    /// <summary>Shows a few comforting words after a spin that won nothing.</summary>
    public void ShowLoss(bool isNearMiss)
    {
        this.KillTweens();
        Text = Language.Get(isNearMiss ? "Slot.SoClose" : $"Slot.Lost.{App.Random.Range(1, LostTexts + 1)}");
        this.ScaleFrom(.7f, .3f).Ease(Ease.OutBack);
        if (isNearMiss)
            AudioManager.PlayUISound("so_close");
    }

    /// <param name="seconds">How long the amount counts up.</param>
    public void CountTo(int coins, float seconds, bool ticks)
    {
        this.KillTweens();
        Scale = 1;
        Tweens
            .Count(
                shown,
                coins,
                seconds,
                value =>
                {
                    shown = (int)value;
                    Text = Language.Get("Slot.Win", Language.FormatNumber(shown));
                    if (ticks)
                        Tick();
                },
                this
            )
            .OnComplete(Pop);
    }

    public void ShowCarrots(int carrots)
    {
        this.KillTweens();
        Text = Language.GetPluralized("Slot.WinCarrots", carrots);
        Pop();
    }

    public void ShowFreeSpins(int spins)
    {
        this.KillTweens();
        Text = Language.GetPluralized("Slot.WinFreeSpins", spins);
        Pop();
    }

    void Pop() => this.ScaleFrom(1.28f, .4f).Ease(Ease.OutElastic);

    void Tick()
    {
        if (App.Clock.Now < nextTick)
            return;
        nextTick = App.Clock.Now + TickInterval;
        AudioManager.PlayUISound("win_tick");
    }
}
