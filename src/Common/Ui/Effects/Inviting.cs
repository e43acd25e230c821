namespace Hopreel.Common.Ui.Effects;

/// <summary>Breathes, so that one wants to press it.</summary>
public sealed class Inviting : Component
{
    const float Swelling = .03f, Pace = 5;

    protected override void OnUpdate() => Object.Scale = 1 + MathF.Sin((float)App.Clock.Now * Pace) * Swelling;
}
