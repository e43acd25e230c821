namespace Hopreel.Game.Startup;

/// <summary>The loading bar, with a carrot at its tip. The bar moves smoothly towards the reported progress, and never beyond it.</summary>
sealed class LoadingBar : SceneObject
{
    const float Length = 780,
        EasingRate = 12,
        MinSpeed = 4;

    readonly KitBar bar = new(Length, BarColour.Gold) { Height = 78 };
    readonly Image tip = new("icons/carrot")
    {
        Anchor = Anchor.Left,
        Width = 108,
        Height = 108,
        Y = 6,
    };
    float target;

    public LoadingBar()
    {
        Width = Length;
        Add(bar, tip);
        Set(0);
    }

    /// <summary>The progress that the bar shows now, 0 to 1.</summary>
    public float Shown => bar.Value;

    public void SetTarget(float progress) => target = Math.Clamp(progress, target, 1);

    public void Set(float progress)
    {
        bar.Value = target = progress;
        Show();
    }

    protected override void OnUpdate()
    {
        if (bar.Value == target)
            return;
        float step = (target - bar.Value) * (1 - MathF.Exp(-EasingRate * App.Clock.RealDelta));
        bar.Value = Math.Min(target, bar.Value + Math.Max(step, MinSpeed * App.Clock.RealDelta));
        tip.Rotation = MathF.Sin((float)App.Clock.RealNow * 16) * 7;
        Show();
    }

    void Show()
    {
        tip.X = 40 + (Length - 60) * bar.Value;
        bar.Words.Text = $"{MathF.Round(bar.Value * 100)}%";
    }
}
