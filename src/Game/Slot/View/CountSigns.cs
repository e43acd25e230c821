using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Slot.Statistics;

namespace Hopreel.Game.Slot.View;

/// <summary>All that the machine counts for the player's quests and the like, how long it counts twice, and how long luck lasts.</summary>
sealed class CountSigns : Row
{
    const float Distance = 10, Room = 800;

    readonly List<CountSign> signs = [];

    public CountSigns() : base(Distance) => Add(EffectTime.OfDoubleCollect(), Rainbow);

    public EffectTime Rainbow { get; } = EffectTime.OfRainbow();

    protected override void OnUpdate() => Scale = Math.Min(1, Room / Width);

    /// <summary>Shows how far all is.</summary>
    public void Show()
    {
        foreach (var count in MachineStatistics.Instance!.Counts.Skip(signs.Count))
        {
            signs.Add(new(count));
            Insert(signs.Count - 1, signs[^1]);
        }
        foreach (var sign in signs) sign.Show();
    }

    /// <summary>Shows what a spin has added.</summary>
    public void Follow()
    {
        foreach (var sign in signs) sign.Follow();
    }
}
