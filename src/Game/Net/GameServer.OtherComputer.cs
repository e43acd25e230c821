namespace Hopreel.Game.Net;

// Handles a game that was left running while the player continued it on another computer:
//
//     1. While the player is away, the server notifies this game of the newer save. The game checks for news, and IsContinuedElsewhere becomes true.
//     2. When the player returns and touches anything, RecordInput blocks the game, and makes it check again at once.
//     3. That check finds the player here, so it compares the saves, and the game continues with the newer one.
partial class GameServer
{
    /// <summary>Seconds without input after which the player may have been at another computer.</summary>
    const int AbsenceSeconds = 20;

    /// <summary>
    /// When the player last touched or typed anything on this computer, or restored the game, as Unix time in seconds. Not measured in game time, because that
    /// stands still while the game is minimised or the computer sleeps.
    /// </summary>
    int lastInput = App.Clock.UtcSeconds;

    /// <summary>
    /// Whether the server has accepted an upload since the player started the game, or returned to it after an absence. Until then, they may lose whatever they
    /// play.
    /// </summary>
    bool hasUploadedSinceReturn;

    /// <summary>
    /// When the server received its copy of the save, as Unix time in seconds. Known from the last check for news. 0 once the game has loaded that copy.
    /// </summary>
    long serverSaveDate;

    /// <summary>Whether the player has continued this game on another computer. Gifts from the server are then meant for the newer save.</summary>
    bool IsContinuedElsewhere => serverSaveDate > Math.Max(StorageController.Progress.LastSaveDate, 0);

    // Whether the player is away, and may have continued on another computer, because the server has a newer save. While the player is here, a check would load
    // that save at once, again and again if the game on the other computer spins automatically.
    bool IsNewerSaveWhileAway(long saved) =>
        App.Clock.UtcSeconds - lastInput >= AbsenceSeconds && saved > Math.Max(serverSaveDate, StorageController.Progress.LastSaveDate);

    void RecordInput()
    {
        int before = lastInput;
        lastInput = App.Clock.UtcSeconds;
        if (lastInput - before <= AbsenceSeconds || !ResourceManager.GetGeneralSettings().IsServerShared)
            return;
        (hasUploadedSinceReturn, nextCheck) = (false, 0);
        // Does not block the game if the waiting window is open already, because the player may just be tapping to close that window.
        if (IsContinuedElsewhere && IsOnline && !UIMainController.Window<UIWaitBackground>().IsWindowVisible())
            Run(BlockUntilUpToDate());
    }

    // Blocks the game until it has loaded the newer save, because anything won now, for example by a tap on the machine, would go into the old one. Stops if
    // the connection breaks or the player closes the waiting window.
    IEnumerator<Wait> BlockUntilUpToDate()
    {
        var wait = UIMainController.Open<UIWaitBackground>();
        yield return Wait.Until(() => !IsContinuedElsewhere || !IsOnline || !wait.IsWindowVisible());
        wait.CloseWindow();
    }
}
