/*
 * Checks when particle effects start, end and remove themselves, and what they leave behind on
 * screen or in memory. The tests add Particles to App.Root, move time on with host.Step and then
 * look at the state of the effect, the scene or a screenshot. The times are chosen around the
 * lifetimes in each style, so changing one means recalculating the other.
 */
using SkiaSharp;

namespace Hopreel.Tests.Engine.Motion;

public class ParticleTests
{
    [Fact]
    public void A_one_time_effect_destroys_itself_when_it_ends()
    {
        using var host = new Host();
        var burst = App.Root.Add(new Particles(new("none") { Burst = 40, Lifetime = (.2f, .3f) }) { DestroysWhenDone = true });
        var rain = App.Root.Add(
            new Particles(
                new("none")
                {
                    Rate = 60,
                    Duration = .2f,
                    Lifetime = (.1f, .1f),
                }
            )
            {
                DestroysWhenDone = true,
            }
        );
        // At .15 s even the shortest burst particle, with .2 s, is alive. At .35 s the longest has
        // ended, and so has the rain, whose last particle is gone by .2 + .1 s.
        host.Step(.15f);
        Assert.True(burst.IsPlaying && rain.IsPlaying);
        host.Step(.2f);
        Assert.True(burst.IsDestroyed && rain.IsDestroyed);
    }

    [Fact]
    public void Particles_that_are_gone_do_not_appear_in_the_next_effect()
    {
        using var host = new Host();
        // Eight glows on the left die before a single one starts on the right. Light on the left
        // afterwards would come from leftovers of the first effect.
        Add(8, -300);
        Assert.True(HasLight());
        host.Step(.2f);
        Add(1, 300);
        Assert.False(HasLight());

        static void Add(int count, float x)
        {
            var style = new ParticleStyle("kit/glow")
            {
                Burst = count,
                Lifetime = (.1f, .1f),
                Size = (200, 200),
                InWorldSpace = true,
            };
            App.Root.Add(new SceneObject { X = x }).Add(new Particles(style));
        }

        bool HasLight()
        {
            using var picture = SKBitmap.FromImage(host.Step().TakeScreenshot(1080, 1920));
            // With the scene's origin in the middle of the picture, pixel 240 is x = 240 - 540 =
            // -300, the centre of the first glow. The second, 200 wide at 300, does not reach it.
            return picture.GetPixel(240, 960) != SKColors.Black;
        }
    }

    [Fact]
    public void A_one_time_burst_does_not_start_again_when_it_was_hidden_before_its_end()
    {
        using var host = new Host();
        var burst = new Particles(new("none") { Burst = 40, Lifetime = (.2f, .3f) }) { DestroysWhenDone = true };
        var window = App.Root.Add(new SceneObject { Children = [burst] });
        // The burst is still running here, as no particle lives less than .2 s.
        host.Step(.1f);
        window.Active = false;
        window.Active = true;
        Assert.False(burst.IsPlaying);
    }

    [Fact]
    public void Play_also_starts_the_particles_of_child_objects()
    {
        using var host = new Host();
        var below = new Particles(new("none") { Rate = 60, Lifetime = (.1f, .1f) }) { WaitsForPlay = true };
        var above = App.Root.Add(new Particles(new("none") { Burst = 5, Lifetime = (.1f, .1f) }) { Children = [below] });
        host.Step(.2f);
        Assert.False(above.IsPlaying || below.IsPlaying);
        // Play reaches the child although it waits for a Play of its own, and restarts the
        // parent's finished burst.
        above.Play();
        host.Step(.05f);
        Assert.True(above.IsPlaying && below.IsPlaying);
    }

    [Fact]
    public void A_trail_fades_out_after_its_source_is_gone()
    {
        using var host = new Host();
        var style = new ParticleStyle("none")
        {
            Rate = 60,
            Lifetime = (.5f, .5f),
            InWorldSpace = true,
        };
        var coin = App.Root.Add(new SceneObject { Children = [new Particles(style, "Trail")] });
        host.Step(.2f);
        // The trail outlives its parent until its last particle has faded, at most .5 s later.
        coin.Destroy();
        host.Step(.1f);
        Assert.NotNull(host.Find("Trail"));
        host.Step(.6f);
        Assert.Null(host.Find("Trail"));
    }

    [Fact]
    public void Running_particles_and_tweens_allocate_almost_nothing()
    {
        using var host = new Host();
        var box = App.Root.Add(new SceneObject());
        var style = new ParticleStyle("none")
        {
            Rate = 200,
            Lifetime = (.2f, .4f),
            Growth = Ease.OutBack,
            InWorldSpace = true,
        };
        App.Root.Add(new Particles(style));
        box.MoveTo(100, 100, 1).Loop(0, backAndForth: true);
        new Sequence(box).Append(box.ScaleTo(2, .1f)).Append(box.ScaleTo(1, .1f)).Loop();
        // Particle numbers settle after .4 s, so this run keeps the cost of starting up out of the
        // measurement.
        host.Step(2);
        Assert.InRange(Allocations.CountBytes(() => host.Step(2)), 0, 4000);
    }
}
