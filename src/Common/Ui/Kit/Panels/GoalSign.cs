namespace Hopreel.Common.Ui.Kit.Panels;

/// <summary>A sign for a goal on the map: what to collect, the progress, the reward and the time left.</summary>
public class GoalSign : Button, IFilling
{
    const float IconSide = 104,
        RewardSide = 128,
        LightWidth = 330;

    /// <param name="secondsLeft">Returns the seconds left, or null if there is no time limit.</param>
    public GoalSign(string icon, Func<int?> secondsLeft)
        : base("kit/banner")
    {
        (Width, Height) = (640, 156);
        Add(
            Icon = new KitIcon(icon, IconSide)
            {
                Anchor = Anchor.Left,
                X = 84,
                Y = 6,
            }
        );
        Add(Bar = new KitBar(330, BarColour.Gold) { Y = 16 });
        var light = Add(
            new SceneObject
            {
                Anchor = Anchor.Right,
                X = -84,
                Y = 10,
                Active = false,
                Children = [Sparkle.Rays(LightWidth)],
            }
        );
        Bar.Changed += () => light.Active = Bar.IsFull;
        Add(
            Reward = new SceneObject("Reward")
            {
                Anchor = Anchor.Right,
                X = -84,
                Y = 10,
                Width = RewardSide,
                Height = RewardSide,
            }
        );
        Add(Plate = new Plate { Anchor = Anchor.Bottom, Y = 18 }).Words.AddComponent(new Countdown(secondsLeft));
    }

    /// <summary>The icon of what to collect. Collected items fly to it.</summary>
    public KitIcon Icon { get; }

    public KitBar Bar { get; }

    /// <summary>Shows the time left, or says what the goal is.</summary>
    public Plate Plate { get; }

    /// <summary>Whether collected items are arriving at this sign right now, which the player should see.</summary>
    public bool IsFilling { get; protected set; }

    /// <summary>Whether the player has collected more than the sign has shown so far.</summary>
    public virtual bool HasUnshownProgress => false;

    /// <summary>Holds a picture of the reward.</summary>
    public SceneObject Reward { get; }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        Plate.Stretch();
        // An empty plate is transparent rather than inactive, so that its countdown continues.
        Plate.Opacity = Plate.Words.Text == "" ? 0 : 1;
    }
}
