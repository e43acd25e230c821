namespace Hopreel.Game.Net;

public enum ResolveResult { KeepLocalSaves, GetServerSaves }

/// <summary>Says which counts: the save here, or the server's copy.</summary>
public static class SavesConflictResolver
{
    /// <summary>Nobody gives up more coins than this without being asked.</summary>
    const int FewCoins = 1000;

    /// <summary>Nor what he has played in more moments, such as spins.</summary>
    const int FewMoments = 30;

    /// <summary>Null when only the player can tell.</summary>
    /// <param name="date">The server's date of its copy.</param>
    /// <param name="mayAsk">Whether he can be asked. Else the better game stays, though he has played long on both.</param>
    public static ResolveResult? Decide(SaveUserData here, SaveUserData there, long date, bool mayAsk = true)
    {
        // It is the copy that this save was last the same as.
        if (here.progressData.LastSaveDate >= date) return ResolveResult.KeepLocalSaves;

        var (progress, copy) = (here.progressData, there.progressData);
        var (played, playedThere) = (progress.Moments, copy.Moments);
        // An earlier build does not know the moments, but by these two who has sent the copy.
        bool isEarlier = playedThere.Stretches.Count == 0 || playedThere.Stretches.ContainsKey($"{copy.syncValue} {date}");
        bool isFromHere = isEarlier && (copy.deviceid, copy.syncValue) == (AppUtils.GetDeviceId(), progress.syncValue);
        if (isFromHere && there.userData.onlineTime <= here.userData.onlineTime) return ResolveResult.KeepLocalSaves;

        here.NotePlay();
        there.NotePlay();
        if (played.HasAllOf(playedThere)) return ResolveResult.KeepLocalSaves;
        if (playedThere.HasAllOf(played)) return ResolveResult.GetServerSaves;
        if (played.Had == playedThere.Had && !HasPaidMore(there, here)) return ResolveResult.KeepLocalSaves;
        // Both computers must come to the same game, whichever of them looks first.
        bool isOneComputer = copy.deviceid == AppUtils.GetDeviceId();
        if (isOneComputer && IsCutOff(here, there)) return ResolveResult.KeepLocalSaves;
        if (isOneComputer && IsCutOff(there, here)) return ResolveResult.GetServerSaves;

        if (mayAsk && Math.Min(played.CountBeyond(playedThere), playedThere.CountBeyond(played)) > FewMoments) return null;
        return FindBetter(progress, copy) switch
        {
            ResolveResult.KeepLocalSaves when HasPaidMore(there, here) => null,
            // Nor does a game come back by itself that he has given up on another computer, and played on since.
            ResolveResult.KeepLocalSaves when progress.LastSaveDate > 0 && copy.ChosenOver >= progress.LastSaveDate => null,
            ResolveResult.GetServerSaves when HasPaidMore(here, there) => null,
            // Nor one that he has given up here, if the server has yet to hear of it.
            ResolveResult.GetServerSaves when progress.ChosenOver == progress.LastSaveDate => null,
            var better => better,
        };
    }

    /// <summary>Of the games of two accounts, the only one that he would miss. Null when he would miss both.</summary>
    public static ResolveResult? ChooseBegun(SaveUserData here, SaveUserData? there)
    {
        if (there == null || !IsBegun(there)) return ResolveResult.KeepLocalSaves;
        if (!IsBegun(here)) return ResolveResult.GetServerSaves;
        here.NotePlay();
        there.NotePlay();
        // A server that was put back may know one game as two. Nobody leaves this one unasked: somebody else may have given it up under his name.
        return here.progressData.Moments.HasAllOf(there.progressData.Moments) ? ResolveResult.KeepLocalSaves : null;
    }

    /// <summary>Whether he would miss it.</summary>
    public static bool IsBegun(SaveUserData save)
    {
        var untouched = new SaveUserData();
        // Whoever signs has this before he has played.
        if (save.progressData.EverLoginToFacebook) untouched.progressData.AddCurrency(ResourceManager.GetGameSettings().facebook_login_reward_coins, SoftCurrencyType.Coins);
        return HasMore(save, untouched);
    }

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

    // A power cut has taken the last moments of a run, and he has played on. He does not go back for them, unless they were many or great.
    static bool IsCutOff(SaveUserData save, SaveUserData other)
    {
        var (played, further) = (save.progressData.Moments, other.progressData.Moments);
        return played.LacksTheEndOf(further) && further.CountBeyond(played) <= FewMoments && !HasMore(other, save);
    }

    static ResolveResult? FindBetter(ProgressData here, ProgressData there)
    {
        int levels = there.HighestLevel - here.HighestLevel, coins = there.GetOwned(SoftCurrencyType.Coins) - here.GetOwned(SoftCurrencyType.Coins);
        if ((levels, coins) == (0, 0))
        {
            int carrots = there.GetOwned(SoftCurrencyType.Carrot) - here.GetOwned(SoftCurrencyType.Carrot);
            bool isBetter = carrots != 0 ? carrots > 0 : string.CompareOrdinal(there.Moments.Had, here.Moments.Had) > 0;
            return isBetter ? ResolveResult.GetServerSaves : ResolveResult.KeepLocalSaves;
        }
        if (levels < 0 && coins < 0) return ResolveResult.KeepLocalSaves;
        if (levels > 0 && coins >= 0) return ResolveResult.GetServerSaves;
        // At the same level the fewer coins may have been spent on something.
        if (levels == 0 || Math.Abs(coins) > FewCoins) return null;
        return levels > 0 ? ResolveResult.GetServerSaves : ResolveResult.KeepLocalSaves;
    }
}
