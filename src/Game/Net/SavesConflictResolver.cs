namespace Hopreel.Game.Net;

public enum ResolveResult { KeepLocalSaves, GetServerSaves }

/// <summary>Says which counts: the save here, or the server's copy.</summary>
public static class SavesConflictResolver
{
    /// <summary>Nobody gives up more coins than this without being asked.</summary>
    const int FewCoins = 1000;

    /// <summary>Null when only the player can tell.</summary>
    public static ResolveResult? Decide(ProgressData here, ProgressData there)
    {
        // Sent from here, and played on since. A save that was never compared does not go on from any copy.
        if (here.syncValue != "" && there.deviceid == AppUtils.GetDeviceId() && here.SaveTime >= there.SaveTime) return ResolveResult.KeepLocalSaves;

        int levels = there.MaxMatch3Level - here.MaxMatch3Level, coins = there.Coins - here.Coins;
        if ((levels, coins) == (0, 0) || (levels < 0 && coins < 0)) return ResolveResult.KeepLocalSaves;
        if (levels >= 0 && coins >= 0) return ResolveResult.GetServerSaves;
        if (Math.Abs(coins) > FewCoins) return null;
        return levels > 0 ? ResolveResult.GetServerSaves : ResolveResult.KeepLocalSaves;
    }
}
