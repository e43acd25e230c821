namespace Hopreel.Common.Ui.Map.Habits;

/// <summary>One lamp of a row. The lamps light up in turn, so that light runs along the row.</summary>
sealed class ChasingLight(int place) : Component
{
    const float LampsPerSecond = 5;
    const int Gap = 4;

    protected override void OnUpdate()
    {
        float behind = ((float)App.Clock.Now * LampsPerSecond - place) % Gap;
        Object.Opacity = 1 - (behind < 0 ? behind + Gap : behind) / 2;
    }
}
