using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Slot.Statistics;

namespace Hopreel.Game.Slot.View;

/// <summary>The row above the reels: a sign for everything that the machine counts, and how long double collecting and a rainbow's luck last.</summary>
sealed class CountSigns : Row
{
    const float SignGap = 10,
        MaxRowWidth = 800;

    readonly List<CountSign> signs = [];

    public CountSigns()
        : base(SignGap) => Add(EffectCountdown.OfDoubleCollect(), Rainbow);

    public EffectCountdown Rainbow { get; } = EffectCountdown.OfRainbow();

    protected override void OnUpdate() => Scale = Math.Min(1, MaxRowWidth / Width);

    /// <summary>Shows the current counts, also of features that have been added since.</summary>
    public void Show()
    {
        foreach (var count in MachineStatistics.Instance!.SymbolCounters.Skip(signs.Count))
        {
            signs.Add(new(count));
            Insert(signs.Count - 1, signs[^1]);
        }
        foreach (var sign in signs)
            sign.Show();
    }

    /// <summary>Shows what a spin has added to the counts.</summary>
    public void ShowAdded()
    {
        foreach (var sign in signs)
            sign.ShowAdded();
    }
}
