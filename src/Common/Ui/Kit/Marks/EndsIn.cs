namespace Hopreel.Common.Ui.Kit.Marks;

/// <summary>Shows how much time is left until something ends.</summary>
public sealed class EndsIn : Row
{
    const float ClockSide = 54;

    /// <param name="secondsLeft">Returns the seconds left, or null if there is no end.</param>
    /// <param name="textKey">Key of the text before the time. The time is a separate text, because words like "2 days" cannot change their grammatical form to
    /// fit into a sentence.</param>
    public EndsIn(Func<int?> secondsLeft, string textKey = "Offer.EndsIn")
        : base(gap: 12)
    {
        Children = [new KitIcon("icons/clock", ClockSide), new Caption(textKey), new Caption { Components = [new Countdown(secondsLeft)] }];
    }
}
