/*
 * Builds particle effects as scene objects and returns them unattached, so that a caller adds one
 * to a layer and places it. An effect is typically a ParticleStyle wrapped in Particles, and
 * effects with several parts go through Group, which hangs the later parts under the first.
 * One-shot effects pass through Burst, which makes them remove themselves, while emitters with a
 * Rate and no Duration run until their object is destroyed. The static colours, curves and the
 * style for clods are shared, so a change to one can alter several effects.
 */
using SkiaSharp;

namespace Hopreel.Common.Ui.Effects;

/// <summary>
/// Creates the game's particle effects. Effects that end destroy themselves; the others last as long as their object. <see cref="Register"/> lists the effects
/// that can also be created by name.
/// </summary>
public static class Sparkle
{
    /// <summary>
    /// These must stay above the fireworks array. Static fields are initialised in the order of the
    /// text, so an array placed higher would copy colours that are still unset. All are fully
    /// opaque, and fading comes from the Opacity curves.
    /// </summary>
    static readonly SKColor cream = new(0xff, 0xf4, 0xd6),
        gold = new(0xff, 0xd0, 0x2e),
        amber = new(0xff, 0x9a, 0x1f),
        rose = new(0xff, 0x7a, 0x8a),
        teal = new(0x5f, 0xe8, 0xdc),
        lilac = new(0xc9, 0x9b, 0xff),
        leaf = new(0xc8, 0xf5, 0x6a);

    /// <summary>
    /// Firework picks one pair for its two larger rings. The smallest ring is cream whatever the
    /// pair. The pick uses the array's length, so a pair can be added here without another change.
    /// </summary>
    static readonly (SKColor Outer, SKColor Inner)[] fireworks = [(gold, rose), (teal, gold), (rose, cream), (lilac, teal), (leaf, gold)];

    /// <summary>
    /// Curves over a particle's life, which runs from 0 to 1. With pop, a spark starts at .2,
    /// overshoots to 1.1 at 12% of its life, is back at 1 by 30% and shrinks to .55. The squared
    /// sine in blink makes it 0 at both ends, so fireflies never pop in or out. At half life,
    /// fadeOut is already down to .25. In its second half, twinkle falls to 0 while a sine flickers
    /// between .3 and 1: at .75 it gives .5 * .93, about .46. The flicker follows life, not
    /// seconds, so longer-lived lights flicker more slowly.
    /// </summary>
    static readonly Ease pop = new Curve((0, .2f), (.12f, 1.1f), (.3f, 1), (1, .55f)),
        swell = new Curve((0, .15f), (.35f, .8f), (1, 1)),
        blink = new(life => MathF.Pow(MathF.Sin(life * MathF.PI), 2) * (.55f + .45f * MathF.Sin(life * 23))),
        fadeOut = new(life => (1 - life) * (1 - life)),
        twinkle = new(life => life < .5f ? 1 : 2 * (1 - life) * (.65f + .35f * MathF.Sin(life * 70)));

    /// <summary>
    /// Incomplete on its own: it has no Area and neither Burst nor Rate. Clods and Digging add
    /// these through copies made by "with", which leave this style unchanged. Opacity stays at 1
    /// until 80% of the life and then falls evenly, for example to .5 at 90%. With Digging's rate
    /// of 26 per second and lives of .5 to .85 seconds, between 13 and 22 clods are in the air.
    /// </summary>
    static readonly ParticleStyle clods = new("treasure/clod-1", "treasure/clod-2")
    {
        Lifetime = (.5f, .85f),
        Shape = ParticleShape.Rectangle,
        Speed = (300, 900),
        Direction = 90,
        Spread = 70,
        Gravity = 2300,
        Drag = .6f,
        Size = (20, 48),
        StartsAtRandomAngle = true,
        Spin = (60, 400),
        Opacity = new(life => Math.Min(1, (1 - life) * 5)),
        InWorldSpace = true,
    };

    /// <summary>
    /// Hands over factories rather than finished effects. The registered names are strings of their
    /// own and may differ from the name of the object created: "Stars" yields an object called
    /// StarBurst, and "Candy" one called CandySplash. Code that finds an object by name needs the
    /// latter.
    /// </summary>
    public static void Register()
    {
        App.Templates.Register("Fx_Appear", Appear);
        App.Templates.Register("Fx_Trail", Trail);
        App.Templates.Register("RabbitClickCrush", RabbitClickCrush);
        App.Templates.Register("WoodenSpoonCrush", WoodenSpoonCrush);
        App.Templates.Register("Fountain", Fountain);
        // The number counts twice, for 8 stars and 8 sparks. The lambda is needed because a method
        // with a parameter, even an optional one, doesn't fit a factory without parameters.
        App.Templates.Register("Stars", () => StarBurst(8));
        App.Templates.Register("Popcorn", Popcorn);
        App.Templates.Register("Candy", () => CandySplash(16));
    }

    /// <summary>A soft flash, a ring and a few sparks, for something that appears or lands.</summary>
    public static SceneObject Appear() =>
        Group(
            "Fx_Appear",
            Flash(210, .3f),
            GlowRing(250, .4f),
            Burst(
                new("kit/spark")
                {
                    Burst = 14,
                    Lifetime = (.28f, .48f),
                    Shape = ParticleShape.Ring,
                    Area = new(60, 60),
                    Speed = (350, 1100),
                    Spread = 20,
                    Drag = 5,
                    Size = (26, 70),
                    Growth = pop,
                    Colours = [cream, gold],
                    Spin = (0, 120),
                    Glow = true,
                }
            )
        );

    /// <summary>Stardust that trails behind the object it is added to.</summary>
    public static SceneObject Trail() =>
        Group(
            "Fx_Trail",
            new Particles(
                new("kit/glow")
                {
                    Rate = 60,
                    Lifetime = (.22f, .34f),
                    Size = (80, 104),
                    Growth = new(life => 1 - .7f * life),
                    Opacity = new(life => .42f * (1 - life)),
                    Colours = [amber],
                    EndColour = rose,
                    Glow = true,
                    InWorldSpace = true,
                }
            ),
            new Particles(
                new("kit/spark", "kit/particle-star")
                {
                    Rate = 55,
                    Lifetime = (.35f, .8f),
                    Shape = ParticleShape.Circle,
                    Area = new(46, 46),
                    Speed = (10, 60),
                    Gravity = 160,
                    Size = (12, 34),
                    Growth = pop,
                    Colours = [cream, gold, amber],
                    StartsAtRandomAngle = true,
                    Spin = (40, 200),
                    Glow = true,
                    InWorldSpace = true,
                }
            )
        );

    /// <summary>Rays of light that turn slowly, to put behind something precious.</summary>
    public static SceneObject Rays(float width) =>
        new("Rays")
        {
            Children =
            [
                new Image("kit/rays")
                {
                    // The two copies of the picture turn against each other, at 14 and -9 degrees
                    // per second, so they shift by 23 degrees per second and the pattern of rays
                    // keeps changing. Nothing here ends the effect, so its owner must destroy it.
                    Width = width,
                    Height = width,
                    Components = [new Turning(14)],
                },
                new Image("kit/rays")
                {
                    Width = width * .8f,
                    Height = width * .8f,
                    Opacity = .6f,
                    Components = [new Turning(-9)],
                },
            ],
        };

    /// <summary>Small glints, to put on gold.</summary>
    public static Particles CoinSparkle() =>
        new Particles(
            new("kit/spark")
            {
                Rate = 7,
                Lifetime = (.35f, .7f),
                Shape = ParticleShape.Circle,
                Area = new(110),
                Size = (24, 56),
                Growth = new(life => MathF.Sin(life * MathF.PI)),
                Colours = [cream],
                Spin = (20, 90),
                Glow = true,
            },
            "CoinSparkle"
        );

    /// <summary>Confetti that shoots up from a point and rains down.</summary>
    public static SceneObject Confetti(int pieces = 130) =>
        Burst(
            new("kit/confetti-1", "kit/confetti-2", "kit/confetti-3", "kit/confetti-4")
            {
                Burst = pieces,
                Lifetime = (1.8f, 3.2f),
                Speed = (700, 3400),
                Direction = 90,
                Spread = 80,
                Gravity = 1200,
                Drag = 2.1f,
                Sway = 26,
                Size = (32, 60),
                StartsAtRandomAngle = true,
                Spin = (60, 320),
                Flutter = 1.3f,
                Opacity = new(life => Math.Min(1, (1 - life) * 5)),
            },
            "Confetti"
        );

    /// <summary>Confetti that falls across the whole canvas for a few seconds.</summary>
    public static SceneObject ConfettiRain() =>
        new Particles(
            new("kit/confetti-1", "kit/confetti-2", "kit/confetti-3", "kit/confetti-4")
            {
                Rate = 75,
                Duration = 2.5f,
                Lifetime = (3.4f, 4.6f),
                Shape = ParticleShape.Line,
                Area = new(1080, 0),
                Speed = (60, 260),
                Direction = -90,
                Spread = 30,
                Gravity = 620,
                Drag = 1.3f,
                Sway = 40,
                Size = (32, 60),
                StartsAtRandomAngle = true,
                Spin = (40, 220),
                Flutter = .9f,
            },
            "ConfettiRain"
        )
        {
            // Set here because this effect doesn't go through Burst. It emits for 2.5 seconds,
            // about 187 pieces at 75 per second, and the last piece may live another 4.6 seconds,
            // so the object can stay for about 7 seconds.
            DestroysWhenDone = true,
            Y = 1000,
        };

    /// <summary>Golden stars that fly apart.</summary>
    public static SceneObject StarBurst(int stars = 16) =>
        Group(
            "StarBurst",
            Flash(340, .35f),
            Burst(
                new("characters/common/star")
                {
                    Burst = stars,
                    Lifetime = (.7f, 1.15f),
                    Speed = (500, 1500),
                    Spread = 40,
                    Gravity = 1100,
                    Drag = 2,
                    Size = (44, 96),
                    Growth = pop,
                    StartsAtRandomAngle = true,
                    Spin = (90, 420),
                }
            ),
            Burst(
                new("kit/spark")
                {
                    Burst = stars,
                    Lifetime = (.4f, .9f),
                    Speed = (250, 900),
                    Spread = 40,
                    Drag = 3,
                    Size = (18, 52),
                    Growth = pop,
                    Colours = [cream, gold],
                    Glow = true,
                }
            )
        );

    /// <summary>A small cloud of dust near the ground, for something heavy that lands.</summary>
    public static SceneObject Dust(float width) =>
        Burst(
            new("characters/common/puff")
            {
                Burst = 12,
                Lifetime = (.4f, .75f),
                Shape = ParticleShape.Line,
                Area = new(width, 0),
                Speed = (0, 420),
                Spread = 24,
                Gravity = -130,
                Drag = 3.5f,
                Size = (44, 104),
                Growth = swell,
                Opacity = new(life => .85f * (1 - life * life)),
                StartsAtRandomAngle = true,
                Spin = (0, 70),
            },
            "Dust"
        );

    /// <summary>Clods of earth that fly apart, for something that was dug up.</summary>
    public static SceneObject Clods() => Burst(clods with { Burst = 16, Area = new(160, 40) }, "Clods");

    /// <summary>Clods of earth that fly up all the time, for digging.</summary>
    public static SceneObject Digging() => new Particles(clods with { Rate = 26, Area = new(90, 30) }, "Digging");

    /// <summary>Smoke that rolls upwards and thins out.</summary>
    public static SceneObject SmokePuff() =>
        Burst(
            new("characters/common/puff")
            {
                Burst = 14,
                Lifetime = (.55f, 1.1f),
                Shape = ParticleShape.Circle,
                Area = new(90, 60),
                Speed = (40, 300),
                Spread = 30,
                Gravity = -260,
                Drag = 3.2f,
                Size = (80, 180),
                Growth = swell,
                Opacity = new(life => .9f * (1 - life * life)),
                Colours = [SKColors.White, new(0xf0, 0xe2, 0xff)],
                StartsAtRandomAngle = true,
                Spin = (10, 60),
            },
            "SmokePuff"
        );

    /// <summary>Candies that fly apart and fall down.</summary>
    public static SceneObject CandySplash(int candies) =>
        Burst(
            new(
                "characters/candymachine/candy-gold",
                "characters/candymachine/candy-green",
                "characters/candymachine/candy-red",
                "characters/candymachine/candy-teal",
                "characters/candymachine/candy-violet"
            )
            {
                Burst = candies,
                Lifetime = (.75f, .96f),
                Shape = ParticleShape.Circle,
                Area = new(120, 90),
                Speed = (350, 1350),
                Direction = 90,
                Spread = 170,
                Gravity = 2700,
                Drag = .5f,
                Size = (30, 52),
                StartsAtRandomAngle = true,
                Spin = (90, 540),
                Opacity = new(life => Math.Min(1, (1 - life) * 6)),
            },
            "CandySplash"
        );

    /// <summary>Popcorn that jumps out of its pan.</summary>
    public static SceneObject Popcorn() =>
        Burst(
            new("world/popcorn")
            {
                Burst = 18,
                Lifetime = (.7f, 1),
                Shape = ParticleShape.Line,
                Area = new(110, 0),
                Speed = (500, 1150),
                Direction = 90,
                Spread = 50,
                Gravity = 2400,
                Drag = .4f,
                Size = (30, 48),
                StartsAtRandomAngle = true,
                Spin = (90, 500),
                Opacity = new(life => Math.Min(1, (1 - life) * 6)),
            },
            "Popcorn"
        );

    /// <summary>The water that a whale blows into the air.</summary>
    public static SceneObject Fountain() =>
        Burst(
            new("kit/particle-dot")
            {
                Burst = 46,
                Lifetime = (.7f, 1.3f),
                Shape = ParticleShape.Line,
                Area = new(20, 0),
                Speed = (420, 1150),
                Direction = 90,
                Spread = 34,
                Gravity = 1900,
                Drag = .4f,
                Size = (12, 34),
                Colours = [SKColors.White, new(0xbf, 0xf2, 0xff)],
                Opacity = new(life => Math.Min(1, (1 - life) * 3)),
            },
            "Fountain"
        );

    /// <summary>A ring of light that widens.</summary>
    public static SceneObject GlowRing(float width, float seconds) =>
        Burst(
            new("kit/particle-ring")
            {
                Burst = 1,
                Lifetime = (seconds, seconds),
                Size = (width, width),
                Growth = new(life => .2f + .8f * Ease.OutCubic.At(life)),
                Opacity = fadeOut,
                Colours = [cream],
                EndColour = amber,
                Glow = true,
            },
            "GlowRing"
        );

    /// <summary>Makes a label rise, grow and fade, and then destroys it.</summary>
    public static Label RiseAndFade(Label word)
    {
        // The whole animation takes two halves of .5 seconds: the label rises in the first and
        // fades in the second, already at rest.
        const float rise = 200,
            half = .5f;
        // The target is relative to the label's height at this moment, so the caller must place
        // the label before the call. Y grows upwards.
        word.MoveYTo(word.Y + rise, half);
        word.ScaleTo(1.2f, .3f);
        // The delay lets the rise finish before the fade starts. Destruction hangs on the fade
        // because it is the last of the three tweens to end, one second after the call.
        word.FadeTo(0, half).Delay(half).OnComplete(word.Destroy);
        // The label is returned while its tweens are still running. A caller may adjust it now,
        // but must not rely on it after that second.
        return word;
    }

    /// <summary>The burst of a firework: three rings of light that open, sink and twinkle.</summary>
    public static SceneObject Firework()
    {
        var (outer, inner) = fireworks[App.Random.Range(0, fireworks.Length)];
        // The rings differ in number of lights, speed and colour but share drag and lifetime, so
        // the speeds of 1050, 700 and 350 keep them apart, one inside the other. The flash is the
        // parent although it is over after .3 seconds; the rings live up to 1.3 seconds and keep
        // the group alive.
        return Group("Firework", Flash(420, .3f), Ring(22, 1050, outer), Ring(15, 700, inner), Ring(8, 350, cream));
    }

    /// <summary>Fireflies that drift and blink.</summary>
    /// <param name="perSecond">How many appear per second.</param>
    public static SceneObject Fireflies(float width, float height, float perSecond) =>
        new Particles(
            new("kit/glow")
            {
                Rate = perSecond,
                Lifetime = (3, 6),
                Shape = ParticleShape.Rectangle,
                Area = new(width, height),
                Speed = (8, 34),
                Spread = 40,
                Gravity = -3,
                Sway = 34,
                Size = (46, 96),
                Opacity = blink,
                Colours = [leaf, gold],
                Glow = true,
            },
            "Fireflies"
        );

    /// <summary>Snow, or another picture that falls all the time, across the whole canvas.</summary>
    /// <param name="perSecond">How many start to fall per second.</param>
    public static SceneObject Falling(string picture, float perSecond) =>
        new Particles(
            new(picture)
            {
                Rate = perSecond,
                Lifetime = (11, 17),
                Shape = ParticleShape.Line,
                Area = new(1300, 0),
                Speed = (110, 190),
                Direction = -90,
                Spread = 16,
                Sway = 34,
                Size = (10, 30),
            },
            "Falling"
        )
        {
            // Starts the pictures high above the object's origin; a caller that sets Y afterwards
            // replaces this height. There is no Duration, so the owner must end the effect. The
            // scene fills slowly: at 3 per second and lives of 11 to 17 seconds, it levels off at
            // 33 to 51 pictures.
            Y = 1000,
        };

    /// <summary>A ring of light, a puff, stars and carrots, for a rabbit that the player has found.</summary>
    public static SceneObject RabbitClickCrush() =>
        Group(
            "RabbitClickCrush",
            Flash(380, .3f),
            GlowRing(460, .45f),
            Burst(
                new("characters/common/puff")
                {
                    Burst = 11,
                    Lifetime = (.3f, .55f),
                    Shape = ParticleShape.Ring,
                    Area = new(190, 190),
                    Speed = (260, 620),
                    Drag = 4,
                    Size = (60, 120),
                    Growth = swell,
                    Opacity = new(life => .9f * (1 - life * life)),
                    StartsAtRandomAngle = true,
                    Spin = (0, 80),
                }
            ),
            Burst(
                new("characters/common/star", "kit/particle-carrot")
                {
                    Burst = 18,
                    Lifetime = (.55f, .95f),
                    Speed = (500, 1500),
                    Direction = 90,
                    Spread = 230,
                    Gravity = 2000,
                    Drag = 1,
                    Size = (44, 92),
                    Growth = pop,
                    StartsAtRandomAngle = true,
                    Spin = (90, 400),
                }
            )
        );

    /// <summary>A flash, and some candies that jump out, for a hit with the wooden spoon.</summary>
    public static SceneObject WoodenSpoonCrush() => Group("WoodenSpoonCrush", Flash(400, .28f), GlowRing(380, .35f), CandySplash(12));

    /// <summary>
    /// The narrow range of speeds makes the lights read as a ring: at 1050, they all start between
    /// 997.5 and 1050 and stay at nearly the same distance from the middle. A wider range would
    /// blur the ring into a filled cloud. Direction and Spread are left at the style's defaults, so
    /// the round shape depends on those.
    /// </summary>
    static Particles Ring(int lights, float speed, SKColor colour) =>
        Burst(
            new("kit/particle-comet")
            {
                Burst = lights,
                Lifetime = (1, 1.3f),
                Speed = (speed * .95f, speed),
                Gravity = 130,
                Drag = 3,
                FacesDirection = true,
                Size = (70, 84),
                Growth = new(life => 1 - .6f * life),
                Opacity = twinkle,
                Colours = [colour],
            }
        );

    /// <summary>
    /// A single particle with equal shortest and longest life, so its length is exact. It opens
    /// quickly and fades as it does: a flash 210 wide starts at 105 and is about 197 wide at half
    /// its life, when its opacity is down to .25.
    /// </summary>
    static Particles Flash(float width, float seconds) =>
        Burst(
            new("kit/glow")
            {
                Burst = 1,
                Lifetime = (seconds, seconds),
                Size = (width, width),
                Growth = new(life => .5f + .5f * Ease.OutCubic.At(life)),
                Opacity = fadeOut,
                Colours = [cream],
                EndColour = amber,
                Glow = true,
            }
        );

    /// <summary>
    /// Meant for styles that emit a fixed number at once. A style with a Rate and no Duration has
    /// no end to wait for, so such effects create Particles directly. The name may stay null for
    /// parts of a group.
    /// </summary>
    static Particles Burst(ParticleStyle style, string? name = null) => new(style, name) { DestroysWhenDone = true };

    // Makes the first effect the parent of the others. It destroys itself only when it has no children left, so the whole group lasts until its longest effect
    // is over.
    static SceneObject Group(string name, SceneObject first, params ReadOnlySpan<SceneObject> more)
    {
        // Replaces any name the first part already had; the other parts keep theirs.
        first.Name = name;
        // As children, the parts move with the first one, so a caller places the whole group by
        // placing the returned object. The span can't be stored or captured by a lambda, so the
        // parts have to be added here. If the first part doesn't destroy itself, as in Trail, the
        // group stays until its owner removes it.
        foreach (var part in more)
            first.Add(part);
        return first;
    }
}
