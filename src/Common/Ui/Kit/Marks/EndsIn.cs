namespace Hopreel.Common.Ui.Kit.Marks;

/// <summary>Says for how long something still stands.</summary>
public sealed class EndsIn : Row
{
    const float ClockSide = 54;

    /// <param name="secondsLeft">Null when it has no end.</param>
    /// <param name="textKey">Stands before the time, whose words have one form: "2 days".</param>
    public EndsIn(Func<int?> secondsLeft, string textKey = "Offer.EndsIn") : base(gap: 12)
    {
        Children = [new KitIcon("icons/clock", ClockSide), new Caption(textKey), new Caption { Components = [new Countdown(secondsLeft)] }];
    }
}
