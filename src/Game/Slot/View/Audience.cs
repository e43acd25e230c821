namespace Hopreel.Game.Slot.View;

/// <summary>A rabbit and a bear on either side of the spin button. They watch the reels, and are glad with the player.</summary>
public sealed class Audience : SceneObject
{
    const float Side = 420, Foot = -896;

    readonly RabbitInHat rabbit = new() { X = -Side, Y = Foot, Scale = .6f };
    readonly Skeleton bear = new("bear", "idle") { X = Side, Y = Foot, Scale = .6f };

    public Audience()
    {
        Add(rabbit, bear);
        rabbit.Idle();
        rabbit.AnswerTaps();
        bear.Add(new Button { Anchor = Anchor.Fill, Name = "Tap bear", Silent = true, WhenClicked = Greet });
    }

    /// <param name="greatly">For a win that all celebrate.</param>
    public void Cheer(bool greatly)
    {
        rabbit.Act(greatly ? "hatjump3" : "hatjump1");
        if (greatly) Wave();
    }

    void Greet()
    {
        AudioManager.PlayUISound("bear");
        Wave();
    }

    void Wave()
    {
        bear.Player.Play("wave");
        bear.Player.Queue("idle", loop: true);
    }
}
