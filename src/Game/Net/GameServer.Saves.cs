namespace Hopreel.Game.Net;

// Keeps the local save and the server's copy of it the same, and decides which one the player continues with if they differ.
partial class GameServer
{
    /// <summary>The server's error code for an upload that is not based on its current copy.</summary>
    const int UploadConflictCode = 100;

    /// <summary>Whether the game has loaded the server's copy of the save in this run, or has learned that there is none.</summary>
    bool hasSeenServerSave;

    /// <summary>
    /// Whether it has been decided in this run if the player continues with the local save or with the server's copy. If the player is asked, this comes later
    /// than <see cref="hasSeenServerSave"/>.
    /// </summary>
    bool hasCompared;

    /// <summary>
    /// Whether the save has changes that were not sent to the server. True at the start, because the last changes of the previous run may not have been sent.
    /// </summary>
    bool hasUnsentChanges = true;

    bool isSending;

    /// <summary>Whether the player has chosen the server's game, but it could not be loaded, or they have closed the waiting window.</summary>
    bool hasChoiceFailed;

    /// <summary>
    /// Whether there was no local save at the start, and the server may have a copy that the game has not loaded yet. False if the built-in server does not
    /// start.
    /// </summary>
    public bool CanRestoreSave =>
        LocalStorage.Instance.isInitialSave && !hasCompared && HasAccount && (HasAddress || (StartOwnServer != null && failures == 0));

    /// <summary>
    /// Whether the player may have continued on another computer, and the game is still waiting for the server's copy of the save. False after a failed login.
    /// </summary>
    public bool IsNewerSavePossible => !hasSeenServerSave && failures == 0 && HasAccount && ResourceManager.GetGeneralSettings().IsServerShared;

    /// <summary>Whether the server knows everything that the player has done. Only then is the player at the right place in the server's rankings.</summary>
    public bool IsServerUpToDate => IsOnline && !hasUnsentChanges && !isSending;

    /// <summary>
    /// Raised when the player continues with another save. The map still shows the old save, so the code that loads scenes must reload the map.
    /// </summary>
    public event Action? SaveSwitched;

    static bool IsGuestBookOpen => UIMainController.Instance.GetWindow("TitleGuestBook")?.IsWindowVisible() == true;

    // Loads the server's copy of the save and decides whether the player continues with it. The copy may come from another computer, or from before the local
    // save was lost.
    IEnumerator<Wait> CompareSaves()
    {
        var load = SendNow<SaveData>("state.load");
        yield return Wait.For(load);
        IsOnline = load.Answer!.Status == GameServerResponseStatus.Ok;
        if (!IsOnline)
            yield break;

        var (copy, settings) = (load.Result ?? new(), ResourceManager.GetGeneralSettings());
        GameServerTimer.UpdateServerTS(copy.ts, load.SentAt);
        (settings.serverDebugMode, settings.serverGodFingerMode) = (copy.debug, copy.qa);
        (hasSeenServerSave, serverSaveDate) = (true, 0);
        bool isInSync = false;
        if (copy.state != null)
        {
            var choice = SavesConflictResolver.Decide(StorageController.Instance.data, copy.state);
            // Once the map is loaded, the save must not be replaced without the player noticing. If they lose nothing, it is enough that the map loads again.
            // Otherwise, they are asked.
            if (choice == ResolveResult.GetServerSaves && App.Scenes.Active == SceneNames.Map)
            {
                // On the title screen, waits until the player has accepted the terms and closed the guest book or seen the end of the sign-in, because the
                // switch closes these windows.
                if (CanSwitchWithoutLoss())
                    yield return Wait.Until(() => IsPlayerOnMap || (Terms.AreAccepted && (signInAnimation?.IsDone ?? !IsGuestBookOpen)));
                // Checks again, because the local save may have changed during the wait.
                if (CanSwitchWithoutLoss())
                    UIMainController.Instance.CloseAllWindowByEscape();
                else
                    choice = null;
            }
            bool isAsked = choice == null;
            if (isAsked)
            {
                yield return Wait.For(Run(AskPlayer(copy, (answer, newest) => (choice, copy) = (answer, newest))));
                IsOnline = choice != null;
                if (!IsOnline)
                    yield break;
            }
            if (choice == ResolveResult.GetServerSaves)
            {
                copy.state.TakePlaceOf(StorageController.Instance.data, isAsked);
                SwitchToSave(copy.state);
                UIMainController.Window<UIWaitBackground>().CloseWindow();
            }
            else
                isInSync = BaseLocalSaveOn(copy);
        }
        // Requests no upload if both saves contain the same. Otherwise, two running games would answer each other's uploads for ever.
        if (!isInSync)
            hasUnsentChanges = true;
        StorageController.Progress.UpdateSyncValue();
        SaveWithoutUpload();
        hasCompared = true;
        // Checks for news at once, because gifts that this save has not received yet may be waiting.
        nextCheck = 0;

        bool CanSwitchWithoutLoss() => SavesConflictResolver.CanSwitchWithoutLoss(StorageController.Instance.data, copy.state!);
    }

    /// <summary>
    /// Asks the player whether to continue with the local save or the server's copy. They may play on elsewhere before they answer, so the copy is loaded again
    /// after the answer. If it has changed in a way that matters, the player is asked again.
    /// </summary>
    /// <param name="answer">
    /// Receives the choice and the newest server copy. If the player has chosen the server's copy, a window keeps them from playing on in this one until it is
    /// replaced. Not called if the server cannot be reached, the player signs in meanwhile, or they close that window.
    /// </param>
    IEnumerator<Wait> AskPlayer(SaveData copy, Action<ResolveResult, SaveData> answer)
    {
        string textKey = hasChoiceFailed ? "SavesResolver.Unheard" : "SavesResolver.ServerDescription";
        hasChoiceFailed = false;
        // A player who has just come to this computer is asked at once: they may lose whatever they play before the answer.
        bool isUrgent = signInAnimation != null || !IsPlayerOnMap;
        while (true)
        {
            // The question can only be asked on the map, and only the player can go there. So a sign-in on the title screen must not keep them waiting.
            while (!IsPlayerOnMap)
            {
                if (HasUserChanged)
                    yield break;
                signInAnimation = null;
                yield return Wait.Frame;
            }
            yield return Wait.Until(() => signInAnimation is null or { IsDone: true });
            ResolveResult? choice = null;
            UISavesResolver.Ask(copy.state!, textKey, now: isUrgent || !hasUploadedSinceReturn, chosen => choice = chosen);
            while (choice == null)
            {
                // The player has signed in, so another copy of the save may be theirs.
                if (HasUserChanged)
                {
                    UISavesResolver.Withdraw();
                    yield break;
                }
                // If the player signs in while the question is queued, the sign-in must not wait: the player could never answer.
                signInAnimation = null;
                // While the player is at the machine, the question waits until they leave it, unless they have been away in between.
                if (!hasUploadedSinceReturn)
                    UISavesResolver.AskNow();
                yield return Wait.Frame;
            }
            bool keepsLocal = choice == ResolveResult.KeepLocalSaves;
            if (keepsLocal)
            {
                // Saved at once: if the player quits before the server knows the choice, the next start must not bring back the game that was given up.
                StorageController.Instance.data.TakePlaceOf(copy.state!, isChosen: true);
                StorageController.Instance.SaveAll();
            }

            var wait = keepsLocal ? null : UIMainController.Open<UIWaitBackground>();
            var load = GameServerAPI.Post<SaveData>("state.load", authorization: session);
            yield return Wait.For(load);
            // If the player has closed the waiting window, their choice no longer applies, because they have played on here.
            bool isAnswered = load.Answer!.Status == GameServerResponseStatus.Ok && wait?.IsWindowVisible() != false;
            // If the server has lost its copy meanwhile, the player still gets the one loaded before.
            var newest = isAnswered && load.Result?.state != null ? load.Result : copy;
            // Whether the player might choose differently, because the game that they have given up has gained much, or the chosen one has lost much.
            bool isOutdated = keepsLocal
                ? SavesConflictResolver.HasMuchMore(newest.state!, copy.state!)
                : SavesConflictResolver.HasMuchMore(copy.state!, newest.state!);
            if (isAnswered && !isOutdated)
            {
                answer(choice.Value, newest);
                yield break;
            }
            wait?.CloseWindow();
            hasChoiceFailed = !isAnswered && !keepsLocal;
            if (!isAnswered)
                yield break;
            (copy, textKey, isUrgent) = (newest, "SavesResolver.PlayedOn", true);
        }
    }

    IEnumerator<Wait> SendSave()
    {
        // By the end of the frame, all changes that belong together are in the save.
        yield return Wait.EndOfFrame;
        (hasUnsentChanges, isSending) = (false, true);
        // Set before the answer, because the player may return after an absence meanwhile.
        (bool hadUploaded, hasUploadedSinceReturn) = (hasUploadedSinceReturn, true);
        var sending = SendNow<SaveData>("state.save", new SaveRequest());
        yield return Wait.For(sending);
        isSending = false;

        var answer = sending.Answer!;
        if (answer is { Status: GameServerResponseStatus.Ok, data.Date: > 0 and var date })
        {
            failures = 0;
            StorageController.Progress.LastSaveDate = date;
            // Saved at once: after a crash, the local save must still know which server copy it belongs to.
            SaveWithoutUpload();
            yield break;
        }
        (hasUnsentChanges, hasUploadedSinceReturn) = (true, hasUploadedSinceReturn && hadUploaded);
        if (answer.code == UploadConflictCode)
            yield return Wait.For(Run(CompareSaves()));
        else
            IsOnline = false;
    }

    // Sends the latest changes when the game is minimised or quits, because no frames run then and the player may continue on another computer. If the answer
    // is lost, the next comparison of the two saves finds that the local one has everything.
    void SendLastChanges()
    {
        var storage = StorageController.Instance;
        if (!IsOnline || !hasUnsentChanges || storage.DataRemove || !ResourceManager.GetGeneralSettings().IsServerShared)
            return;
        var progress = storage.data.progressData;
        // Until the first comparison, another computer may have the same sync value, because the player has copied the data folder. That computer would treat
        // this upload as its own.
        if (!hasCompared)
            progress.UpdateSyncValue();
        SendNow<SaveData>("state.save", new SaveRequest()).OnSuccess(answer => progress.LastSaveDate = answer.Date);
    }

    // Saves without marking the game as changed, because the server already has these values.
    void SaveWithoutUpload()
    {
        bool hadUnsentChanges = hasUnsentChanges;
        StorageController.Instance.SaveAll();
        hasUnsentChanges = hadUnsentChanges;
    }

    // The player continues with the local save, which is based on the server's copy from now on. Returns
    // true if nothing needs to be sent, because both saves contain the same.
    static bool BaseLocalSaveOn(SaveData copy)
    {
        var (local, server) = (StorageController.Instance.data, copy.state!);
        local.progressData.LastSaveDate = copy.Date;
        bool hasSame = SavesConflictResolver.HasSameContents(local, server);
        if (hasSame && !local.UpdateMoments().HasAllOf(server.UpdateMoments()))
        {
            // Both saves have received the same gift, each on its own. The local save takes over the history of the server's copy, so that all other computers
            // recognise it as a continuation of that copy.
            server.TakePlaceOf(local);
            local.progressData.Moments = server.progressData.Moments;
        }
        else
            local.TakePlaceOf(server);
        return hasSame;
    }

    /// <summary>Makes another save the current one, and resets the game to it.</summary>
    public static void SwitchToSave(SaveUserData save)
    {
        var storage = LocalStorage.Instance;
        storage.SaveUserProgress(save);
        // The player has their game back, so no message about a lost save is needed.
        storage.Loss = Loss.Nothing;
        StorageController.Instance.ReadAll();
        GameController.Instance.SoftReset();
        Instance.SaveSwitched.Raise();
    }
}
