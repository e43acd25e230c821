namespace Hopreel.Common.Ui.Map.Habits;

/// <summary>Makes its object glow like an old lamp: the light pulses slowly, and flickers now and then.</summary>
sealed class Flickering : Component
{
    readonly float start = App.Random.Range(0, 100f);
    float wink;

    protected override void OnUpdate()
    {
        if (wink <= 0 && App.Random.Value < .0012f)
            wink = .35f;
        wink = Math.Max(0, wink - App.Clock.Delta);
        float breath = .8f + .2f * MathF.Sin((float)App.Clock.Now * 1.9f + start);
        Object.Opacity = wink > 0 ? breath * (.35f + .4f * MathF.Abs(MathF.Sin(wink * 40))) : breath;
    }
}
