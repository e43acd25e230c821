namespace Hopreel.Game.Net;

public enum ResolveResult
{
    KeepLocalSaves,
    GetServerSaves,
}

/// <summary>Decides which of a player's saves to continue with: the local one, or another one on the server.</summary>
public static class SavesConflictResolver
{
    /// <summary>The player is asked before losing more coins than this.</summary>
    const int MaxCoinsLostUnasked = 1000;

    /// <summary>Returns which save to continue with. Null if only the player can decide that.</summary>
    public static ResolveResult? Decide(SaveUserData local, SaveUserData server)
    {
        if (HasAllOf(local, server))
            return ResolveResult.KeepLocalSaves;
        if (CanSwitchWithoutLoss(local, server))
            return ResolveResult.GetServerSaves;
        // The server's copy was sent from this computer, which has lost its latest moments in a power loss, and the player has played on. They keep the local
        // save, because little is missing.
        if (IsSyncDataMatch(local, server) && !WouldBeMissed(server, local))
            return ResolveResult.KeepLocalSaves;
        return FindBetter(local, server) switch
        {
            ResolveResult.KeepLocalSaves when WouldBeMissed(server, local) => null,
            ResolveResult.GetServerSaves when WouldBeMissed(local, server) => null,
            var better => better,
        };
    }

    /// <summary>Whether nobody has played with this save.</summary>
    public static bool IsUntouched(SaveUserData save) => save.progressData.Spin == 0 && !WouldBeMissed(save);

    /// <summary>Whether the player would miss this save if they gave it up. They would not miss one that is almost new.</summary>
    public static bool WouldBeMissed(SaveUserData save)
    {
        var untouched = new SaveUserData();
        // The present for signing in does not count, because the player gets it before they have played.
        if (save.progressData.EverLoginToFacebook)
            untouched.progressData.AddCurrency(ResourceManager.GetGameSettings().facebook_login_reward_coins, SoftCurrencyType.Coins);
        return WouldBeMissed(save, untouched);
    }

    /// <summary>Whether the player loses nothing by switching from the local save to the server's.</summary>
    public static bool CanSwitchWithoutLoss(SaveUserData local, SaveUserData server) =>
        // A local game that was never on the server is no loss if the player would not miss it: they may have started it before the server could tell who they
        // are.
        HasAllOf(server, local) || (local.progressData.LastSaveDate < 0 && !WouldBeMissed(local));

    /// <summary>Whether the player has the same in both saves, for example after both have received the same gift.</summary>
    public static bool HasSameContents(SaveUserData save, SaveUserData other) =>
        save.UpdateMoments().Had == other.UpdateMoments().Had && !HasExtraPurchases(save, other);

    /// <summary>
    /// Whether the save has purchases that the other one lacks. Giving it up would lose them, because the store does not deliver them again.
    /// </summary>
    public static bool HasExtraPurchases(SaveUserData save, SaveUserData other) =>
        save.Part<IAPData>().transactions.Except(other.Part<IAPData>().transactions).Any();

    /// <summary>Whether the save has so much more than the other one that the player must be asked before giving it up.</summary>
    public static bool HasMuchMore(SaveUserData save, SaveUserData other)
    {
        var (progress, less) = (save.progressData, other.progressData);
        return progress.HighestLevel > less.HighestLevel
            || progress.GetCurrencyWithPending(SoftCurrencyType.Coins) - less.GetCurrencyWithPending(SoftCurrencyType.Coins) > MaxCoinsLostUnasked
            || HasExtraPurchases(save, other);
    }

    // Returns the better save, even if the player has played the other one for long. Null if it is unclear which one is better, or if the other one has
    // purchases that the better one lacks, or many more coins.
    static ResolveResult? FindBetter(SaveUserData local, SaveUserData server)
    {
        var (progress, copy) = (local.progressData, server.progressData);
        int levels = copy.HighestLevel - progress.HighestLevel,
            coins = copy.GetCurrencyWithPending(SoftCurrencyType.Coins) - progress.GetCurrencyWithPending(SoftCurrencyType.Coins);
        // At the same level, the save with fewer coins may have spent them on something.
        if (levels == 0 && coins != 0)
            return null;
        bool isServerAhead =
            levels != 0 ? levels > 0 : copy.GetCurrencyWithPending(SoftCurrencyType.Carrot) > progress.GetCurrencyWithPending(SoftCurrencyType.Carrot);
        if (isServerAhead)
            return HasMuchMore(local, server) ? null : ResolveResult.GetServerSaves;
        return HasMuchMore(server, local) ? null : ResolveResult.KeepLocalSaves;
    }

    static bool HasAllOf(SaveUserData save, SaveUserData other) => save.UpdateMoments().HasAllOf(other.UpdateMoments()) || HasSameContents(save, other);

    // Whether the server's copy was sent from this computer. The local save gets a new sync value each time it is compared with the server's copy, so no other
    // computer has the same value.
    static bool IsSyncDataMatch(SaveUserData local, SaveUserData server) =>
        local.progressData.syncValue is not "" and var syncValue && syncValue == server.progressData.syncValue;

    // Whether the player would miss the save if they continued with the other one: it has much more, they have played it for long, or they have chosen it
    // before.
    static bool WouldBeMissed(SaveUserData save, SaveUserData other) =>
        HasMuchMore(save, other) || save.UpdateMoments().CountMissingIn(other.UpdateMoments()) > PlayedMoments.MaxLostWithoutAsking;
}
