namespace Hopreel.Common.Ui.Map.Habits;

/// <summary>A lamp in a row along which light runs.</summary>
sealed class Chasing(int place) : Component
{
    const float LampsPerSecond = 5;
    const int Gap = 4;

    protected override void OnUpdate()
    {
        float behind = ((float)App.Clock.Now * LampsPerSecond - place) % Gap;
        Object.Opacity = 1 - (behind < 0 ? behind + Gap : behind) / 2;
    }
}
