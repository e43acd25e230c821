namespace Hopreel.Common.Ui.Kit.Marks;

/// <summary>Add this to a caption to show a countdown in it. While there is no time to count, the caption shows its own text.</summary>
/// <param name="secondsLeft">Returns null while there is no time to count.</param>
/// <param name="textKey">Key of a text that the time is put into; "" for the time alone.</param>
public sealed class Countdown(Func<int?> secondsLeft, string textKey = "") : Component, ILocalize
{
    int? shown;

    /// <summary>
    /// Returns minutes and seconds, with the hours if there are any. From one day on, returns only the hours, and from two days on only the days, rounded up.
    /// </summary>
    public static string TimeText(int seconds)
    {
        seconds = Math.Max(0, seconds);
        if (seconds < 3600)
            return $"{seconds / 60:00}:{seconds % 60:00}";
        // Rounded up to "2 days", 25 hours would look like almost twice the time.
        return seconds is >= DateTimeUtils.SECONDS_IN_DAY and < 2 * DateTimeUtils.SECONDS_IN_DAY
            ? Language.Get("TimerFormat.OnlyHours", seconds / 3600)
            : DateTimeUtils.GetTimeFormatDayHourMinute(seconds);
    }

    // Lets the next update write the time in the new language, over the caption's own text.
    public void OnLanguageSwitch() => shown = null;

    protected override void OnUpdate()
    {
        int? left = secondsLeft();
        if (left == shown)
            return;
        shown = left;
        var caption = (Caption)Object;
        if (left is { } seconds)
            caption.Text = textKey == "" ? TimeText(seconds) : Language.Get(textKey, TimeText(seconds));
        else
        {
            // Clears the time first, because OnLanguageSwitch changes nothing if the caption has no text of its own.
            caption.Text = "";
            caption.OnLanguageSwitch();
        }
    }
}
