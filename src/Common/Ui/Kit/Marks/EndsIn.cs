namespace Hopreel.Common.Ui.Kit.Marks;

/// <summary>Shows how much time is left until something ends.</summary>
public sealed class EndsIn : Row
{
    const float ClockSide = 54;

    /// <param name="secondsLeft">Null if it has no end.</param>
    /// <param name="textKey">Key of the text before the time. Not one text with the time in it, since words like "2 days" cannot change their
    /// form.</param>
    public EndsIn(Func<int?> secondsLeft, string textKey = "Offer.EndsIn")
        : base(gap: 12)
    {
        Children = [new KitIcon("icons/clock", ClockSide), new Caption(textKey), new Caption { Components = [new Countdown(secondsLeft)] }];
    }
}
