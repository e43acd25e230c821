namespace Hopreel.Common.Ui.Hud;

// Rewards, speech and windows often appear on the map by themselves. Each waits for its moment, so that the player gets only one thing at a time.
// An "x" means that the moment does not come while there is such a thing:
//
//                               window     goal filling up,   bubble   ribbon or       window seen since the
//                               in front   reward flying               short message   last game, or a rainbow
//     IsMapVisible              x
//     WaitUntilMayShowReward    x          x
//     WaitUntilMayOpenWindow    x          x                  x
//     WaitUntilMayInterrupt     x          x                  x                        x
//     IsQuiet                   x          x                  x        x
//     MayInterruptNow           x          x                  x        x               x
//     MayInterrupt                                                                     x
//
// The windows that greet the player on the map come before all of these. They wait in the queue of UIMainController, see OpenInQueue.

/// <summary>The part of the HUD that tells when something may appear by itself.</summary>
public sealed partial class UIGameWindow
{
    /// <summary>Whether the player has seen a window since they came to the map or last played.</summary>
    bool hasSeenWindow;

    /// <summary>Whether the player sees the HUD and the map, with no window in front.</summary>
    public static bool IsMapVisible => Instance is { isHidden: false } && UIMainController.Instance.IsHomeInFront;

    /// <summary>Whether collected items are arriving at a goal or an icon right now. Nothing else should distract the player from that.</summary>
    public bool IsFilling => GetAllInChildren<IFilling>().Exists(sign => sign.IsFilling);

    /// <summary>Whether nothing on the map needs the player's attention. Most things that appear by themselves wait for this.</summary>
    public static bool IsQuiet => MayOpenWindow && !UIMainController.Instance.IsCovered;

    /// <summary>
    /// Whether the player sees a message: a bubble, or something in front of all windows, such as an achievement ribbon. Also works while the slot machine is
    /// open.
    /// </summary>
    public static bool IsMessageShown => Instance is { } hud && hud.bubble.Exists() || UIMainController.Instance.IsCovered;

    // Ribbons and short messages do not delay a window, because they close when it opens. They would hide anything else.
    static bool MayOpenWindow => MayShowReward && !Instance!.bubble.Exists();

    static bool MayShowReward => IsMapVisible && !Instance!.IsFilling && Instance.TopContainerForFlyingTrans.Children.Count == 0;

    /// <summary>
    /// Whether the player may get a window that they have not asked for, once the map is quiet. There is at most one between the player's arrival on the map
    /// and their next game. There is none while a rainbow brings luck at the slot machine, because the player would lose some of that time.
    /// </summary>
    public static bool MayInterrupt => Instance is { hasSeenWindow: false } && !GameController.Instance.TimedRainbow.IsRunning;

    /// <summary>Whether a window that the player has not asked for may open right now.</summary>
    public static bool MayInterruptNow => MayInterrupt && IsQuiet;

    /// <summary>
    /// Waits until nothing has been in a window's way for <paramref name="seconds"/> seconds in a row. Because of the wait, the windows that greet the player
    /// on the map come first.
    /// </summary>
    public static IEnumerator<Wait> WaitUntilMayOpenWindow(float seconds) => WaitUntilTrueFor(seconds, static () => MayOpenWindow);

    /// <summary>Like <see cref="WaitUntilMayOpenWindow"/>, but for news that can wait until the player has played.</summary>
    public static IEnumerator<Wait> WaitUntilMayInterrupt(float seconds) => WaitUntilTrueFor(seconds, static () => MayOpenWindow && MayInterrupt);

    /// <summary>Like <see cref="WaitUntilMayOpenWindow"/>, but for a flying reward. Ignores a bubble, because it may stay open for long.</summary>
    public static IEnumerator<Wait> WaitUntilMayShowReward(float seconds) => WaitUntilTrueFor(seconds, static () => MayShowReward);

    static IEnumerator<Wait> WaitUntilTrueFor(float seconds, Func<bool> condition)
    {
        for (float passed = 0; passed < seconds; passed = condition() ? passed + App.Clock.Delta : 0)
            yield return Wait.Frame;
    }
}
