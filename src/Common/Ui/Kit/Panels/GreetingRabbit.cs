namespace Hopreel.Common.Ui.Kit.Panels;

/// <summary>A rabbit that looks out of its hat at the top of a popup. It jumps as the popup opens, and whenever it is tapped.</summary>
public sealed class GreetingRabbit : SceneObject
{
    readonly RabbitInHat rabbit = new() { Anchor = Anchor.Bottom, Scale = .8f };

    public GreetingRabbit()
    {
        (Width, Height) = (PopupPanel.ContentWidth, 330);
        Add(rabbit);
        rabbit.StartIdling();
        rabbit.JumpWhenTapped();
    }

    protected override void OnEnable() => rabbit.PlayOnce("hatjump2");
}
