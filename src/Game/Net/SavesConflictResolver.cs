namespace Hopreel.Game.Net;

public enum ResolveResult { KeepLocalSaves, GetServerSaves }

/// <summary>Says which of a player's saves counts: the one here, or another that lies on the server.</summary>
public static class SavesConflictResolver
{
    /// <summary>Nobody gives up more coins than this without being asked.</summary>
    const int FewCoins = 1000;

    /// <summary>Null when only the player can tell.</summary>
    public static ResolveResult? Decide(SaveUserData here, SaveUserData there)
    {
        if (HasAllOf(here, there)) return ResolveResult.KeepLocalSaves;
        if (LosesNothing(here, there)) return ResolveResult.GetServerSaves;
        // It was sent from here, but a power cut has taken its last moments, and he has played on. He does not go back for a little.
        if (IsSyncDataMatch(here, there) && !IsMissed(there, here)) return ResolveResult.KeepLocalSaves;
        return FindBetter(here, there) switch
        {
            ResolveResult.KeepLocalSaves when IsMissed(there, here) => null,
            ResolveResult.GetServerSaves when IsMissed(here, there) => null,
            var better => better,
        };
    }

    /// <summary>The better one, though he may have played the other for long. Null if that has something that this one lacks.</summary>
    public static ResolveResult? FindBetter(SaveUserData here, SaveUserData there)
    {
        var (progress, copy) = (here.progressData, there.progressData);
        int levels = copy.HighestLevel - progress.HighestLevel, coins = copy.GetOwned(SoftCurrencyType.Coins) - progress.GetOwned(SoftCurrencyType.Coins);
        // At the same level the fewer coins may have been spent on something.
        if (levels == 0 && coins != 0) return null;
        bool isThere = levels != 0 ? levels > 0 : copy.GetOwned(SoftCurrencyType.Carrot) > progress.GetOwned(SoftCurrencyType.Carrot);
        if (isThere) return HasMore(here, there) ? null : ResolveResult.GetServerSaves;
        return HasMore(there, here) ? null : ResolveResult.KeepLocalSaves;
    }

    /// <summary>
    /// Which game of two accounts goes on. Who would miss neither goes on with the other, that his name leads to: there he has had his present for
    /// signing. Null when he would miss both.
    /// </summary>
    public static ResolveResult? ChooseBegun(SaveUserData here, SaveUserData? there)
    {
        // A server that was put back may know one game as two. Nobody leaves this one unasked: somebody else may have given it up under his name.
        if (there == null || here.CountMoments().HasAllOf(there.CountMoments())) return ResolveResult.KeepLocalSaves;
        if (!IsBegun(here)) return ResolveResult.GetServerSaves;
        return IsBegun(there) ? null : ResolveResult.KeepLocalSaves;
    }

    /// <summary>Whether he would miss it.</summary>
    public static bool IsBegun(SaveUserData save)
    {
        var untouched = new SaveUserData();
        // Whoever signs has this before he has played.
        if (save.progressData.EverLoginToFacebook) untouched.progressData.AddCurrency(ResourceManager.GetGameSettings().facebook_login_reward_coins, SoftCurrencyType.Coins);
        return IsMissed(save, untouched);
    }

    /// <summary>Whether he loses nothing if he goes on with the other.</summary>
    public static bool LosesNothing(SaveUserData here, SaveUserData there) =>
        // He may have begun this one before the server could tell who he is.
        HasAllOf(there, here) || (here.progressData.LastSaveDate < 0 && !IsBegun(here));

    /// <summary>Whether he has just as much in both, as when one gift has come to each.</summary>
    public static bool HasSame(SaveUserData save, SaveUserData other) => save.CountMoments().Had == other.CountMoments().Had && !HasPaidMore(save, other);

    /// <summary>Whether it has something for money that the other lacks. The store has handed it over, and does not do so again.</summary>
    public static bool HasPaidMore(SaveUserData save, SaveUserData other) =>
        save.Part<IAPData>().transactions.Except(other.Part<IAPData>().transactions).Any();

    /// <summary>Whether it has so much that the other lacks that nobody gives it up without having seen it.</summary>
    public static bool HasMore(SaveUserData save, SaveUserData other)
    {
        var (progress, less) = (save.progressData, other.progressData);
        return progress.HighestLevel > less.HighestLevel || progress.GetOwned(SoftCurrencyType.Coins) - less.GetOwned(SoftCurrencyType.Coins) > FewCoins
            || HasPaidMore(save, other);
    }

    static bool HasAllOf(SaveUserData save, SaveUserData other) => save.CountMoments().HasAllOf(other.CountMoments()) || HasSame(save, other);

    // Each time that a computer looks at the server, it begins with another value.
    static bool IsSyncDataMatch(SaveUserData here, SaveUserData there) =>
        here.progressData.syncValue is not "" and var syncValue && syncValue == there.progressData.syncValue;

    // Nor does he give up long play, or what he has chosen before.
    static bool IsMissed(SaveUserData save, SaveUserData other) =>
        HasMore(save, other) || save.CountMoments().CountSince(other.CountMoments()) > PlayedMoments.Few;
}
