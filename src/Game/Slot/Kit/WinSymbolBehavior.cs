using Hopreel.Engine.Motion;

namespace Hopreel.Game.Slot.Kit;

/// <summary>A winning symbol, which plays in front of its tile what its kind does for joy: content/rigs/symbols.</summary>
public sealed class WinSymbolBehavior : Skeleton
{
    public WinSymbolBehavior(Symbols id) : base($"symbols/{id.ToString().ToLowerInvariant()}", "win") => Player.Queue("cheer");
}
