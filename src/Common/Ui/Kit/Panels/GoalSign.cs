namespace Hopreel.Common.Ui.Kit.Panels;

/// <summary>A sign that shows a goal: what is collected, how far one is, what it brings, and how long there is time.</summary>
public class GoalSign : Button, IFilling
{
    const float IconSide = 104, RewardSide = 128, LightWidth = 330;

    /// <param name="secondsLeft">Null for no end.</param>
    public GoalSign(string icon, Func<int?> secondsLeft) : base("kit/banner")
    {
        (Width, Height) = (640, 156);
        Add(Icon = new KitIcon(icon, IconSide) { Anchor = Anchor.Left, X = 84, Y = 6 });
        Add(Bar = new KitBar(330, BarColour.Gold) { Y = 16 });
        var light = Add(new SceneObject { Anchor = Anchor.Right, X = -84, Y = 10, Active = false, Children = [Sparkle.Rays(LightWidth)] });
        Bar.Changed += () => light.Active = Bar.IsFull;
        Add(Reward = new SceneObject("Reward") { Anchor = Anchor.Right, X = -84, Y = 10, Width = RewardSide, Height = RewardSide });
        Add(Plate = new Plate { Anchor = Anchor.Bottom, Y = 18 }).Words.AddComponent(new Countdown(secondsLeft));
    }

    /// <summary>What is collected flies here.</summary>
    public KitIcon Icon { get; }

    public KitBar Bar { get; }

    /// <summary>Says how long there is time, or what the goal is.</summary>
    public Plate Plate { get; }

    /// <summary>What was collected comes in, and is to be watched.</summary>
    public bool IsFilling { get; protected set; }

    /// <summary>More was collected than the player has seen.</summary>
    public virtual bool HasNews => false;

    /// <summary>Holds a picture of what the goal brings.</summary>
    public SceneObject Reward { get; }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        Plate.Stretch();
        // Its countdown must go on.
        Plate.Opacity = Plate.Words.Text == "" ? 0 : 1;
    }
}
