using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Slot.Statistics;

namespace Hopreel.Game.Slot.View;

/// <summary>
/// The row above the reels. Contains a sign for each count that the machine keeps for a
/// feature, and countdowns for the effects that double these counts or bring luck (a rainbow).
/// </summary>
sealed class CountSigns : Row
{
    const float SignGap = 10,
        MaxRowWidth = 800;

    readonly List<CountSign> signs = [];

    public CountSigns()
        : base(SignGap) => Add(DoubleCollect, Rainbow);

    public EffectCountdown DoubleCollect { get; } = EffectCountdown.OfDoubleCollect();

    public EffectCountdown Rainbow { get; } = EffectCountdown.OfRainbow();

    protected override void OnUpdate() => Scale = Width > MaxRowWidth ? MaxRowWidth / Width : 1;

    /// <summary>Shows the current counts. Also adds signs for counters that have been added since the last call.</summary>
    public void Show()
    {
        foreach (var count in MachineStatistics.Instance.SymbolCounters.Skip(signs.Count))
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
