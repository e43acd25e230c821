namespace Hopreel.Game.Net;

// The server's copy of the save.
partial class GameServer
{
    /// <summary>The server's code for a save that does not follow its copy.</summary>
    const int AnotherSaveCameBetween = 100;

    /// <summary>Whether the game has seen the copy in this run, and whether it is clear since then which game the player goes on with.</summary>
    bool hasLooked, hasCompared;

    /// <summary>Whether there is something in the save that the server was not sent. What was saved as the last run ended may have stayed here.</summary>
    bool hasNews = true;

    bool isSending;

    /// <summary>The player has chosen another game, and it did not come.</summary>
    bool isUnheard;

    /// <summary>Whether the server has seen all that the player has done: only then do lists have him where he belongs.</summary>
    public bool KnowsAll => IsOnline && !hasNews && !isSending;

    /// <summary>The player goes on from another save: what stands on the map is out of date, and whoever loads scenes loads it anew.</summary>
    public event Action? SaveAdopted;

    /// <summary>The player goes on with another game of his. Told is what was paid for in the one that stays on the server: its purchases' names.</summary>
    public event Action<List<string>>? GameLeft;

    bool IsSaveNew => LocalStorage.Instance.isInitialSave && !hasCompared;

    // The copy may be from another computer, or from before the save here was lost.
    IEnumerator<Wait> CompareSaves()
    {
        var load = Say<SaveData>("state.load");
        yield return Wait.For(load);
        // One that does not say the time may lack the copy, too.
        IsOnline = load.Answer is { Status: GameServerResponseStatus.Ok, data.ts: > 0 };
        if (!IsOnline) yield break;

        var (copy, settings) = (load.Answer!.data!, ResourceManager.GetGeneralSettings());
        GameServerTimer.UpdateServerTS(copy.ts);
        (settings.serverDebugMode, settings.serverGodFingerMode) = (copy.debug, copy.qa);
        (hasLooked, newestSave) = (true, 0);
        bool isThere = false;
        if (copy.state != null)
        {
            var choice = SavesConflictResolver.Decide(StorageController.Instance!.data, copy.state);
            // Once the map stands, nothing changes behind the player's back.
            if (choice == ResolveResult.GetServerSaves && App.Scenes.Active == SceneNames.Map)
            {
                // Unless he has only gone on elsewhere: then he sees the map made anew, if he has not been quicker and played something. Whoever has just
                // signed in waits for that, at the title too.
                if (LosesNothing()) yield return Wait.Until(() => IsPlayerOnMap || greeting is { IsDone: true });
                if (LosesNothing()) UIMainController.Instance.CloseAllWindowByEscape();
                else choice = null;
            }
            bool isAsked = choice == null;
            if (isAsked)
            {
                yield return Wait.For(Run(AskPlayer(session, copy, (answer, newest) => (choice, copy) = (answer, newest))));
                IsOnline = choice != null;
                if (!IsOnline) yield break;
            }
            if (choice == ResolveResult.GetServerSaves)
            {
                copy.state.Replace(StorageController.Instance!.data, isAsked);
                Adopt(copy.state);
                UIMainController.Window<UIWaitBackground>().CloseWindow();
            }
            else isThere = Follow(copy);
        }
        // Two games that are left on would answer each other without end.
        if (!isThere) hasNews = true;
        StorageController.Progress.UpdateSyncValue();
        SaveQuietly();
        hasCompared = true;
        // What this save has not been given yet may wait.
        nextCheck = 0;

        bool LosesNothing() => SavesConflictResolver.LosesNothing(StorageController.Instance!.data, copy.state!);
    }

    /// <summary>
    /// Asks which game he goes on with. While he thinks about it he may play on elsewhere: what counts is the other game as it is when he has answered,
    /// and if he has not seen all that matters of it, he is asked once more. There is no answer if the server has gone meanwhile.
    /// </summary>
    /// <param name="answer">Told his choice, and the newest copy. Until he has the other game, a window keeps him from playing on in this one.</param>
    IEnumerator<Wait> AskPlayer(string owner, SaveData copy, Action<ResolveResult, SaveData> answer)
    {
        string textKey = isUnheard ? "SavesResolver.Unheard" : "SavesResolver.ServerDescription";
        bool isLooking = isUnheard = false;
        while (true)
        {
            // Whoever signs in at the title does not wait there: it is he who goes in.
            while (!IsPlayerOnMap)
            {
                if (IsLeft()) yield break;
                greeting = null;
                yield return Wait.Frame;
            }
            yield return Wait.Until(() => greeting is null or { IsDone: true });
            ResolveResult? choice = null;
            double asked = back;
            // Who has just come back to a game that was left on would miss all that he plays here until he is asked.
            bool isBack = App.Clock.RealNow - back < Absence;
            UISavesResolver.Ask(copy.state!, textKey, now: isLooking || isBack || greeting != null, chosen => choice = chosen);
            while (choice == null)
            {
                if (IsLeft())
                {
                    UISavesResolver.Withdraw();
                    yield break;
                }
                // Whoever signs in before its turn has come does not wait for the answer that he has yet to give.
                greeting = null;
                // At the machine the question waits until he leaves it, unless he was away meanwhile.
                if (back > asked) UISavesResolver.AskNow();
                yield return Wait.Frame;
            }
            bool isKept = choice == ResolveResult.KeepLocalSaves;
            if (isKept)
            {
                // He may quit before the server hears of it: the next start must not bring back what he has given up.
                StorageController.Instance!.data.Replace(copy.state!, isChosen: true);
                StorageController.Instance.SaveAll();
            }

            var wait = isKept ? null : UIMainController.Open<UIWaitBackground>();
            var load = GameServerAPI.Post<SaveData>("state.load", authorization: owner);
            yield return Wait.For(load);
            // Whoever did not want to wait has played on here.
            bool isHeard = load.Result is { ts: > 0 } && wait?.IsWindowVisible() != false;
            // A server that has lost its copy meanwhile does not take it from him.
            var newest = isHeard && load.Result!.state != null ? load.Result : copy;
            if (isHeard && !(isKept ? SavesConflictResolver.HasMore(newest.state!, copy.state!) : SavesConflictResolver.HasMore(copy.state!, newest.state!)))
            {
                answer(choice.Value, newest);
                yield break;
            }
            wait?.CloseWindow();
            isUnheard = !isHeard && !isKept;
            if (!isHeard) yield break;
            (copy, textKey, isLooking) = (newest, "SavesResolver.PlayedOn", true);
        }

        // Whoever has signed out meanwhile, or in as somebody else, keeps his hands off the game that the name leads to.
        bool IsLeft() => IsAnotherUser && owner != session;
    }

    IEnumerator<Wait> SendSave()
    {
        // By then all that belongs together has happened.
        yield return Wait.EndOfFrame;
        (hasNews, isSending) = (false, true);
        var sending = Say<SaveData>("state.save", new SaveRequest());
        yield return Wait.For(sending);
        isSending = false;

        var answer = sending.Answer!;
        if (answer is { Status: GameServerResponseStatus.Ok, data.Date: > 0 and var date })
        {
            failures = 0;
            GameServerTimer.UpdateServerTS(answer.data.ts);
            StorageController.Progress.LastSaveDate = date;
            // A kill must not part the save here from its copy.
            SaveQuietly();
            yield break;
        }
        hasNews = true;
        if (answer.code == AnotherSaveCameBetween) yield return Wait.For(Run(CompareSaves()));
        else IsOnline = false;
    }

    // The last save of a game that stays on the server, unless that went on elsewhere. Tells what was paid for in the server's copy.
    IEnumerator<Wait> LeaveGame(LoginData next, Action<List<string>> whenSafe)
    {
        var load = Say<SaveData>("state.load");
        yield return Wait.For(load);
        if (load.Result is not { ts: > 0 } copy) yield break;
        var save = StorageController.Instance!.data;
        // This computer may lead to the other game already: that is not written over. Nor is he asked about one that he leaves.
        if (copy.state != null && (AppUtils.GetUserTag() == next.usertag
            || (SavesConflictResolver.Decide(save, copy.state) ?? SavesConflictResolver.FindBetter(save, copy.state)) != ResolveResult.KeepLocalSaves))
        {
            whenSafe(copy.state.Part<IAPData>().transactions);
            yield break;
        }
        // The copy may be from an attempt that a kill has cut short.
        save.progressData.LastSaveDate = copy.Date;
        List<string> paid = [.. save.Part<IAPData>().transactions];
        var sending = Say<SaveData>("state.save", new SaveRequest());
        yield return Wait.For(sending);
        if (sending.Result != null) whenSafe(paid);
    }

    // What the game notes of the server's copy is no news to the server.
    void SaveQuietly()
    {
        bool hadNews = hasNews;
        StorageController.Instance!.SaveAll();
        hasNews = hadNews;
    }

    // The player goes on with the game here, which follows the copy from now on. True if that need not be sent, as he has just the same in both.
    static bool Follow(SaveData copy)
    {
        var (here, there) = (StorageController.Instance!.data, copy.state!);
        here.progressData.LastSaveDate = copy.Date;
        bool hasSame = SavesConflictResolver.HasSame(here, there);
        if (hasSame && !here.CountMoments().HasAllOf(there.CountMoments()))
        {
            // One gift has come to each. Who goes on from the copy goes on from here, too.
            there.Replace(here);
            here.progressData.Moments = there.progressData.Moments;
        }
        else here.Replace(there);
        return hasSame;
    }

    /// <summary>Goes on from another save.</summary>
    public static void Adopt(SaveUserData save)
    {
        var storage = LocalStorage.Instance;
        storage.SaveUserProgress(save);
        // What was lost is back.
        storage.Loss = Loss.Nothing;
        StorageController.Instance!.ReadAll();
        GameController.Instance!.SoftReset();
        Instance!.SaveAdopted.Raise();
    }
}
