namespace Hopreel.Common.Ui.Kit.Marks;

/// <summary>Lets a caption count a time down. While there is none, it shows its own word.</summary>
/// <param name="secondsLeft">Null for no time.</param>
/// <param name="textKey">A text that says what the time is for, if the time alone does not.</param>
public sealed class Countdown(Func<int?> secondsLeft, string textKey = "") : Component
{
    int? shown = -1;

    /// <summary>Minutes and seconds, with hours before them when there are any; above a day, the days, the one that runs included.</summary>
    public static string TimeText(int seconds)
    {
        seconds = Math.Max(0, seconds);
        return seconds < 3600 ? $"{seconds / 60:00}:{seconds % 60:00}" : DateTimeUtils.GetTimeFormatDayHourMinute(seconds);
    }

    protected override void OnUpdate()
    {
        int? left = secondsLeft();
        if (left == shown) return;
        shown = left;
        var caption = (Caption)Object;
        if (left is { } seconds) caption.Text = textKey == "" ? TimeText(seconds) : Language.Get(textKey, TimeText(seconds));
        else caption.OnLanguageSwitch();
    }
}
