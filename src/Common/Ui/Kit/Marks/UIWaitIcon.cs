namespace Hopreel.Common.Ui.Kit.Marks;

/// <summary>Shows that the game is waiting: a ring of lamps that light up one after another.</summary>
public sealed class UIWaitIcon() : Image("kit/spinner")
{
    const int Lamps = 10;
    const float LampsPerSecond = 12;

    protected override void OnUpdate() => Rotation = -360f / Lamps * MathF.Floor((float)App.Clock.RealNow * LampsPerSecond % Lamps);
}
