namespace Hopreel.Game.Net;

/// <summary>The game server, which the player should never notice but when his save comes back.</summary>
public sealed class NetFeature : Feature
{
    public override Action[] Managers => [GameServer.Wake];

    public override bool IsReady => GameServer.Instance is not { MayBringSave: true };
}
