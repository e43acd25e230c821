namespace Hopreel.Game.Net;

// A game that was left on while its player has gone on elsewhere. It goes on from there as soon as he comes back and touches anything.
partial class GameServer
{
    /// <summary>Seconds without a touch after which he may have been at another computer.</summary>
    const float Absence = 20;

    /// <summary>When the player last touched anything here, and when he last did so after an absence.</summary>
    double touched, back = -Absence;

    /// <summary>The date of the server's copy, as the last check has told; 0 once the game has looked at it.</summary>
    long newestSave;

    /// <summary>The game here was left on, and goes on elsewhere. What comes for the player is for that one.</summary>
    bool IsBehind => newestSave > Math.Max(StorageController.Progress.LastSaveDate, 0);

    void NotePlayer()
    {
        double before = touched;
        touched = App.Clock.RealNow;
        if (touched - before <= Absence || !ResourceManager.GetGeneralSettings().IsServerShared) return;
        (back, nextCheck) = (touched, 0);
        // Whoever waits already may just be tapping that he does not want to.
        if (IsBehind && IsOnline && !UIMainController.Window<UIWaitBackground>().IsWindowVisible()) Run(KeepFromPlaying());
    }

    // Until the game here has caught up: what he wins now, such as with a tap on the machine, would be won in another one.
    IEnumerator<Wait> KeepFromPlaying()
    {
        var wait = UIMainController.Open<UIWaitBackground>();
        yield return Wait.Until(() => !IsBehind || !IsOnline || !wait.IsWindowVisible());
        wait.CloseWindow();
    }
}
