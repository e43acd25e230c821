namespace Hopreel.Common.Ui.Effects;

/// <summary>Makes its object pulse slightly, to invite a tap.</summary>
public sealed class Pulsing : Component
{
    const float Swelling = .03f,
        Pace = 5;

    protected override void OnUpdate() => Object.Scale = 1 + MathF.Sin((float)App.Clock.Now * Pace) * Swelling;
}
