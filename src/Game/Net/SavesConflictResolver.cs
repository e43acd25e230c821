namespace Hopreel.Game.Net;

public enum ResolveResult { KeepLocalSaves, GetServerSaves }

/// <summary>Says which counts: the save here, or the server's copy.</summary>
public static class SavesConflictResolver
{
    /// <summary>Nobody gives up more coins than this without being asked.</summary>
    const int FewCoins = 1000;

    /// <summary>Null when only the player can tell.</summary>
    /// <param name="date">The server's date of its copy.</param>
    public static ResolveResult? Decide(ProgressData here, ProgressData there, long date)
    {
        // The save here goes on from the copy. No clock tells that: clocks are set, and old saves brought back.
        if (here.LastSaveDate >= date) return ResolveResult.KeepLocalSaves;
        // It was sent from here, but the answer never came.
        if (here.syncValue != "" && here.LastSaveDate == there.LastSaveDate && there.deviceid == AppUtils.GetDeviceId()) return ResolveResult.KeepLocalSaves;

        int levels = there.HighestLevel - here.HighestLevel, coins = there.Coins - here.Coins;
        if ((levels, coins) == (0, 0)) return there.Carrots > here.Carrots ? ResolveResult.GetServerSaves : ResolveResult.KeepLocalSaves;
        if (levels < 0 && coins < 0) return ResolveResult.KeepLocalSaves;
        if (levels > 0 && coins >= 0) return ResolveResult.GetServerSaves;
        // At the same level the fewer coins may have been spent on something.
        if (levels == 0 || Math.Abs(coins) > FewCoins) return null;
        return levels > 0 ? ResolveResult.GetServerSaves : ResolveResult.KeepLocalSaves;
    }
}
