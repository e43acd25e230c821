namespace Hopreel.Game.Ui.Kit.Marks;

/// <summary>Says for how long something still stands.</summary>
public sealed class EndsIn : Row
{
    const float ClockSide = 54;

    /// <param name="secondsLeft">Null when it has no end.</param>
    public EndsIn(Func<int?> secondsLeft) : base(gap: 12)
    {
        Children = [new KitIcon("icons/clock", ClockSide), new Caption("Offer.EndsIn"), new Caption { Components = [new Countdown(secondsLeft)] }];
    }
}
