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

    /// <summary>The other game as the player was last asked about it, and by which tag the server knows it.</summary>
    (string Player, SaveData Copy) shown = ("", new());

    /// <summary>He has given that one up, and the server has not heard of it yet.</summary>
    bool isGivenUp;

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
        bool hasSame = false;
        if (copy.state != null)
        {
            var choice = IsUntouched() ? ResolveResult.GetServerSaves : SavesConflictResolver.Decide(StorageController.Instance!.data, copy.state, copy.Date);
            // Once the map stands, nothing changes behind the player's back.
            if (choice == ResolveResult.GetServerSaves && App.Scenes.Active == SceneNames.Map)
            {
                // Unless he has only gone on elsewhere: then he sees the map made anew, if he has not been quicker and played something.
                if (LosesNothing()) yield return Wait.Until(() => IsPlayerOnMap);
                if (LosesNothing()) UIMainController.Instance.CloseAllWindowByEscape();
                else choice = null;
            }
            if (choice == null)
            {
                yield return Wait.For(Run(AskPlayer(AppUtils.GetUserTag(), session, copy, (answer, newest) => (choice, copy) = (answer, newest))));
                IsOnline = choice != null;
                if (!IsOnline) yield break;
                if (choice == ResolveResult.KeepLocalSaves) GiveUp(copy);
            }
            if (choice == ResolveResult.GetServerSaves)
            {
                GoOnFrom(copy);
                UIMainController.Window<UIWaitBackground>().CloseWindow();
            }
            else hasSame = Follow(copy);
        }
        // Two games that are left on would answer each other without end.
        if (!hasSame) hasNews = true;
        StorageController.Progress.UpdateSyncValue();
        SaveQuietly();
        hasCompared = true;
        // What this save has not been given yet may wait.
        nextCheck = 0;

        bool LosesNothing()
        {
            StorageController.Instance!.data.NotePlay();
            return IsUntouched() || copy.state!.progressData.Moments.HasAllOf(StorageController.Progress.Moments);
        }

        // He has begun it while no server was there to tell who he is, and has not played yet.
        static bool IsUntouched() => StorageController.Progress is { syncValue: "", Spin: 0 } && !SavesConflictResolver.IsBegun(StorageController.Instance!.data);
    }

    /// <summary>
    /// Asks which game he goes on with. While he thinks about it he may play on elsewhere: what counts is the other game as it is when he has answered,
    /// and if he has not seen all that matters of it, he is asked once more. There is no answer if the server has gone meanwhile.
    /// </summary>
    /// <param name="answer">Told his choice, and the newest copy. Until he has the other game, a window keeps him from playing on in this one.</param>
    IEnumerator<Wait> AskPlayer(string player, string owner, SaveData copy, Action<ResolveResult, SaveData> answer)
    {
        bool isLooking = false;
        while (!isGivenUp || shown.Player != player || SavesConflictResolver.HasMore(copy.state!, shown.Copy.state!))
        {
            yield return Wait.Until(() => IsPlayerOnMap && greeting is null or { IsDone: true });
            string textKey = shown.Player != player ? "SavesResolver.ServerDescription" : shown.Copy.Date == copy.Date ? "SavesResolver.Unheard" : "SavesResolver.PlayedOn";
            shown = (player, copy);
            ResolveResult? choice = null;
            double asked = back;
            // Who has just come back to a game that was left on would miss all that he plays here until he is asked.
            bool isBack = App.Clock.RealNow - back < Absence;
            UISavesResolver.Ask(copy.state!, textKey, now: isLooking || isBack || greeting != null, chosen => choice = chosen);
            while (choice == null)
            {
                // Whoever signs in before its turn has come does not wait for the answer that he has yet to give.
                greeting = null;
                // At the machine the question waits until he leaves it, unless he was away meanwhile.
                if (back > asked) UISavesResolver.AskNow();
                yield return Wait.Frame;
            }
            (isLooking, isGivenUp) = (true, choice == ResolveResult.KeepLocalSaves);
            if (isGivenUp && player == AppUtils.GetUserTag())
            {
                // He may quit before the server hears of it: the next start must not bring back what he has given up.
                GiveUp(copy);
                StorageController.Instance!.SaveAll();
            }

            var wait = isGivenUp ? null : UIMainController.Open<UIWaitBackground>();
            var load = GameServerAPI.Post<SaveData>("state.load", authorization: owner);
            yield return Wait.For(load);
            // Whoever did not want to wait has played on here.
            bool isHeard = load.Result is { ts: > 0 } && wait?.IsWindowVisible() != false;
            // A server that has lost its copy meanwhile does not take it from him.
            if (isHeard && load.Result!.state != null) copy = load.Result;
            if (isHeard && !isGivenUp && !SavesConflictResolver.HasMore(shown.Copy.state!, copy.state!))
            {
                answer(ResolveResult.GetServerSaves, copy);
                yield break;
            }
            wait?.CloseWindow();
            if (!isHeard) yield break;
        }
        answer(ResolveResult.KeepLocalSaves, copy);
    }

    IEnumerator<Wait> SendSave()
    {
        // By then all that belongs together has happened.
        yield return Wait.EndOfFrame;
        (hasNews, isSending) = (false, true);
        StorageController.Instance!.data.NotePlay();
        var sending = Say<SaveData>("state.save", new SaveRequest());
        yield return Wait.For(sending);
        isSending = false;

        var answer = sending.Answer!;
        if (answer is { Status: GameServerResponseStatus.Ok, data.Date: > 0 and var date })
        {
            (failures, isGivenUp) = (0, false);
            GameServerTimer.UpdateServerTS(answer.data.ts);
            StorageController.Progress.NoteSaved(date);
            // A kill must not part the save here from its copy.
            SaveQuietly();
            yield break;
        }
        hasNews = true;
        if (answer.code == AnotherSaveCameBetween) yield return Wait.For(Run(CompareSaves()));
        else IsOnline = false;
    }

    // The last save of a game that stays on the server, unless that went on elsewhere. Tells what was paid for in the server's copy.
    IEnumerator<Wait> LeaveGame(Action<List<string>> whenSafe)
    {
        var load = Say<SaveData>("state.load");
        yield return Wait.For(load);
        if (load.Result is not { ts: > 0 } copy) yield break;
        var save = StorageController.Instance!.data;
        if (copy.state != null && SavesConflictResolver.Decide(save, copy.state, copy.Date, mayAsk: false) != ResolveResult.KeepLocalSaves)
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

    // He has seen the copy, and wants the game here.
    static void GiveUp(SaveData copy)
    {
        var progress = StorageController.Progress;
        progress.LastSaveDate = progress.ChosenOver = copy.Date;
        progress.Moments.GiveUp(copy.state!.progressData.Moments);
    }

    // The player goes on with the game here, which follows the copy from now on. True if he has just the same in both.
    static bool Follow(SaveData copy)
    {
        var (progress, there) = (StorageController.Progress, copy.state!.progressData);
        // What he has given up at another computer, he has given up here, too.
        (progress.LastSaveDate, progress.ChosenOver) = (copy.Date, Math.Max(progress.ChosenOver, there.ChosenOver));
        StorageController.Instance!.data.NotePlay();
        copy.state.NotePlay();
        if (progress.Moments.Had != there.Moments.Had) return false;
        // The same gift has come to both.
        if (!progress.Moments.HasAllOf(there.Moments)) progress.Moments.BecomeOneWith(there.Moments);
        return true;
    }

    static void GoOnFrom(SaveData copy)
    {
        Adopt(copy.state!);
        StorageController.Progress.NoteSaved(copy.Date);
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
