/*
 * Keeps a fixed list of tips, each a picture with a text key, and picks one from it by chance or
 * by the date.
 */
namespace Hopreel.Game.Ui.Map;

/// <summary>Something good to know at the fair, with a picture.</summary>
public sealed record Tip(string Icon, string TextKey)
{
    static readonly Tip[] all =
    [
        new("icons/slot-machine", "LoadingScreen.Hint.1"), new("icons/rabbit-hat", "LoadingScreen.Hint.2"),
        new("symbols/energy", "LoadingScreen.Hint.3"), new("icons/candy-machine", "LoadingScreen.Hint.4"),
        new("icons/heart", "LoadingScreen.Hint.5"), new("icons/carrot", "LoadingScreen.Hint.6"),
        new("icons/tent", "LoadingScreen.Hint.7"),
    ];

    public static Tip Random => all[App.Random.Range(0, all.Length)];

    /// <summary>
    /// Whole days modulo the seven tips: day 9 gives 9 % 7 = 2, the third entry, and after seven
    /// days the list starts again.
    /// </summary>
    public static Tip OfTheDay => all[DateTimeUtils.GetCurrentTime() / DateTimeUtils.SECONDS_IN_DAY % all.Length];
}
