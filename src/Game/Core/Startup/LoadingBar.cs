/*
 * Shows loading progress as a clipped gold strip, a carrot and a percentage. Tell only moves the
 * target, told, forward; OnUpdate eases Shown towards it frame by frame, and Show turns Shown into
 * sizes and text. Set skips the easing and may also go back.
 */
using Hopreel.Game.Ui.Visual;

namespace Hopreel.Game.Core.Startup;

/// <summary>A golden bar with a carrot at its tip. It glides after what it is told and never runs ahead of it.</summary>
sealed class LoadingBar : SceneObject
{
    const float Length = 760, Edge = 13, Following = 9, Least = 46;

    readonly SceneObject filled;
    readonly Image tip;
    readonly Label percent;
    float told;

    public LoadingBar()
    {
        Name = "LoadingBar";
        (Width, Height) = (Length, 76);
        Add(new Image("kit/bar-trough") { Anchor = Anchor.Fill });
        Add(filled = new SceneObject("Filled")
        {
            Anchor = Anchor.Left, Pivot = new(0, .5f), X = Edge, Height = 50, ClipRadius = 25,
            Children = [new Image("kit/bar-gold") { Anchor = Anchor.Left, Pivot = new(0, .5f), Width = Length - 2 * Edge, Height = 50 }],
        });
        Add(tip = new Image("icons/carrot") { Anchor = Anchor.Left, Width = 104, Height = 104, Y = 6 });
        Add(percent = new Label("", Styles.SmallButton));
        // Comes last, because Show needs filled, tip and percent.
        Set(0);
    }

    /// <summary>What it shows, 0 to 1.</summary>
    public float Shown { get; private set; }

    public void Tell(float progress) => told = Math.Clamp(progress, told, 1);

    public void Set(float progress)
    {
        Shown = told = progress;
        Show();
    }

    protected override void OnUpdate()
    {
        if (Shown == told) return;
        // Goes by elapsed time, not by frames: at 1/60 s it closes about 14% of the gap.
        Shown += (told - Shown) * (1 - MathF.Exp(-Following * App.Clock.RealDelta));
        // Easing alone only creeps closer; landing on told lets the check above end the work.
        if (told - Shown < .004f) Shown = told;
        Show();
        tip.Rotation = MathF.Sin((float)App.Clock.RealNow * 16) * 7;
    }

    void Show()
    {
        // Half way, this is 46 + 688 * 0.5 = 390, which puts the carrot at 389.
        filled.Width = Least + (Length - 2 * Edge - Least) * Shown;
        tip.X = Edge + filled.Width - 14;
        percent.Text = $"{MathF.Round(Shown * 100)}%";
    }
}
