using Hopreel.Game.Slot.Rules;

namespace Hopreel.Game.Slot.Wins;

/// <summary>A winning symbol, which plays in front of its tile what its kind does for joy: content/rigs/symbols.</summary>
public sealed class WinSymbolBehavior : Skeleton
{
    float delay;

    /// <param name="delay">Seconds until it begins; it stands there like its tile until then.</param>
    public WinSymbolBehavior(Symbols id, float delay) : base($"symbols/{id.FileName()}", "win")
    {
        this.delay = delay;
        Player.Queue("cheer");
    }

    protected override void OnUpdate()
    {
        delay -= App.Clock.Delta;
        if (delay < 0) base.OnUpdate();
    }
}
