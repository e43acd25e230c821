namespace Hopreel.Game.Net;

public enum ResolveResult { KeepLocalSaves, GetServerSaves }

/// <summary>Says which counts: the save here, or the server's copy.</summary>
public static class SavesConflictResolver
{
    /// <summary>Nobody gives up more coins than this without being asked.</summary>
    const int FewCoins = 1000;

    /// <summary>Nor what he has played in more spins.</summary>
    const int FewSpins = 30;

    /// <summary>Null when only the player can tell.</summary>
    /// <param name="date">The server's date of its copy.</param>
    /// <param name="mayAsk">Whether he can be asked. Else the better game stays, though he has played long on both.</param>
    public static ResolveResult? Decide(SaveUserData here, SaveUserData there, long date, bool mayAsk = true)
    {
        var (progress, copy) = (here.progressData, there.progressData);
        // The save here goes on from the copy. No clock tells that: clocks are set, and old saves brought back.
        if (progress.LastSaveDate >= date) return ResolveResult.KeepLocalSaves;

        // A game that was left on elsewhere saves by itself, as when a day begins.
        if (IsContinued(there, here)) return ResolveResult.KeepLocalSaves;
        if (IsContinued(here, there)) return ResolveResult.GetServerSaves;
        if (IsSentFrom(here, there)) return ResolveResult.KeepLocalSaves;

        if (mayAsk && IsPlayedOnBoth(progress, copy) && WhatCounts(here) != WhatCounts(there)) return null;
        return FindBetter(progress, copy) switch
        {
            ResolveResult.KeepLocalSaves when HasPaidMore(there, here) => null,
            // Nor does a game come back by itself that he has given up on another computer.
            ResolveResult.KeepLocalSaves when progress.LastSaveDate > 0 && copy.ChosenOver >= progress.LastSaveDate => null,
            ResolveResult.GetServerSaves when HasPaidMore(here, there) => null,
            // Nor one that he has given up here, if the server has yet to hear of it.
            ResolveResult.GetServerSaves when progress.ChosenOver == progress.LastSaveDate => null,
            var better => better,
        };
    }

    /// <summary>Of two games that began apart, the only one that he would miss. Null when he would miss both.</summary>
    public static ResolveResult? ChooseBegun(SaveUserData here, SaveUserData? there) =>
        there == null || !IsBegun(there) ? ResolveResult.KeepLocalSaves
        : !IsBegun(here) ? ResolveResult.GetServerSaves
        : null;

    /// <summary>Whether he would miss it.</summary>
    public static bool IsBegun(SaveUserData save)
    {
        var untouched = new SaveUserData();
        // Whoever signs has this before he has played.
        if (save.progressData.EverLoginToFacebook) untouched.progressData.AddCurrency(ResourceManager.GetGameSettings().facebook_login_reward_coins, SoftCurrencyType.Coins);
        return HasMore(save, untouched);
    }

    /// <summary>Whether the other has gone on from all that counts in the save.</summary>
    public static bool IsContinued(SaveUserData save, SaveUserData other)
    {
        var (progress, further) = (save.progressData, other.progressData);
        string counts = WhatCounts(save);
        // Whichever server has that copy: he may have taken the game from one to another.
        bool isFromCopy = progress.CopiesElsewhere.Values.Append([progress.SavedAs, progress.SavedIn]).Any(known =>
            known is [var counted, not "" and var copy] && counted == counts && (further.SavedIn == copy || further.EarlierCopies.Contains(copy)));
        return (isFromCopy || further.EarlierCopies.Contains(NameOf(save))) && !HasPaidMore(save, other);
    }

    /// <summary>Names the save and the copy that is sent of it alike, though the answer that tells the copy's date may be lost.</summary>
    public static string NameOf(SaveUserData save) => $"{save.progressData.syncValue} {WhatCounts(save)}";

    /// <summary>What changes as soon as somebody plays.</summary>
    public static string WhatCounts(SaveUserData save)
    {
        var progress = save.progressData;
        // What is kept for a window of its own has come by itself, also to a game that was left on.
        var kept = progress.PendingRewards.FindAll(static reward => reward.KeptFor != "");
        var owned = Enum.GetValues<SoftCurrencyType>().Select(type =>
            progress.GetOwned(type) - kept.Where(reward => reward.Goods == Goods.Of(type)).Sum(static reward => (long)reward.Left));
        return string.Join(' ', [progress.HighestLevel, progress.Spin, progress.Deeds - kept.Count, save.Part<IAPData>().transactions.Count, .. owned]);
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

    // The copy was sent from here, but the answer never came. Where the whole data folder was taken to another computer, that has the same id, and may have played on.
    static bool IsSentFrom(SaveUserData here, SaveUserData there)
    {
        var (progress, copy) = (here.progressData, there.progressData);
        return copy.deviceid == AppUtils.GetDeviceId() && progress.syncValue != ""
            && (copy.syncValue, copy.LastSaveDate) == (progress.syncValue, progress.LastSaveDate)
            && there.userData.onlineTime <= here.userData.onlineTime && !HasPaidMore(there, here);
    }

    // Since the save here was the same as a copy there, or from the first spin on if no server has seen it yet.
    static bool IsPlayedOnBoth(ProgressData here, ProgressData there)
    {
        int before = 0;
        // What counted in that copy begins with the level and the spins.
        bool isKnown = here.syncValue == "" || (here.SavedAs.Split(' ') is [_, var spins, ..] && int.TryParse(spins, out before));
        return isKnown && Math.Min(here.Spin, there.Spin) - before > FewSpins;
    }

    static ResolveResult? FindBetter(ProgressData here, ProgressData there)
    {
        int levels = there.HighestLevel - here.HighestLevel, coins = there.GetOwned(SoftCurrencyType.Coins) - here.GetOwned(SoftCurrencyType.Coins);
        if ((levels, coins) == (0, 0)) return there.GetOwned(SoftCurrencyType.Carrot) > here.GetOwned(SoftCurrencyType.Carrot) ? ResolveResult.GetServerSaves : ResolveResult.KeepLocalSaves;
        if (levels < 0 && coins < 0) return ResolveResult.KeepLocalSaves;
        if (levels > 0 && coins >= 0) return ResolveResult.GetServerSaves;
        // At the same level the fewer coins may have been spent on something.
        if (levels == 0 || Math.Abs(coins) > FewCoins) return null;
        return levels > 0 ? ResolveResult.GetServerSaves : ResolveResult.KeepLocalSaves;
    }
}
