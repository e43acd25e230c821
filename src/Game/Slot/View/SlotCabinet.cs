using Hopreel.Game.Slot.Wins;
using SkiaSharp;

namespace Hopreel.Game.Slot.View;

/// <summary>The machine's body: the cabinet with its windows for the reels, sign, bulbs, markers and the panel that counts wins.</summary>
public sealed class SlotCabinet : SceneObject
{
    /// <summary>The cell of a symbol, and the row of the line, from the cabinet's middle.</summary>
    public const float CellWidth = 256, CellHeight = 220, ReelGap = 272, LineY = 50;

    const float SignY = 533, PanelY = -372, FrameMargin = 60;

    /// <summary>How far a reel that stops knocks the machine down, and how much it swells while it holds its breath.</summary>
    const float KnockDepth = 9, Swelling = 1.035f;

    const float DimmedByWin = .3f, DimmedByBreath = .42f, DimmedStage = .5f;

    const string KnockId = "knock", BreathId = "breath";

    static readonly SKColor shadow = new(0x5c, 0x16, 0x3a);

    static readonly ParticleStyle stopSparks = new("kit/spark")
    {
        Burst = 12, Life = (.25f, .5f), Shape = ParticleShape.Line, Area = new(CellWidth - 40, 0), Speed = (120, 520), Direction = 90, Spread = 70,
        Gravity = 900, Drag = 2, Size = (16, 46), Colours = [new SKColor(0xff, 0xf4, 0xd6), new SKColor(0xff, 0xd0, 0x2e)], Glow = true,
    };

    readonly BulbChain bulbs = new();
    readonly Cover dusk;
    readonly Image[] shades;
    readonly Particles[] sparks;
    readonly Image breath;

    public SlotCabinet()
    {
        Anchor = Anchor.Fill;
        dusk = Add(new Cover { Touchable = false, Colour = Styles.Night, Opacity = 0 });
        var back = Add(new SceneObject("Back") { Anchor = Anchor.Fill });
        Reels = Add(new SceneObject("Reels") { Anchor = Anchor.Fill });
        var between = Add(new SceneObject("Between") { Anchor = Anchor.Fill });
        var front = Add(new SceneObject("Front") { Anchor = Anchor.Fill });
        foreach (var layer in ResourceManager.GetSettings<List<PlacedPicture>>("MachineLayers"))
        {
            var image = (layer.name is "machine/cabinet-back" or "machine/reel" ? back : front).Add(new Image(layer.name) { X = layer.x, Y = layer.y });
            if (layer.name == "machine/bulb-off") bulbs.Add(image);
        }
        AddComponent(bulbs);
        Add(new Label("HOPREEL", Styles.Logo) { Y = SignY, Width = 640, Height = 130 });
        Add(WinPanel = new WinPanel { Y = PanelY });

        // The reels' own picture, tinted, is their shade.
        var reels = back.Children.Where(part => part.Name == "machine/reel").ToArray();
        shades = [.. reels.Select(reel => between.Add(new Image("machine/reel") { Position = reel.Position, Tint = shadow, Opacity = 0 }))];
        var lights = between.Add(new SceneObject("Lights") { Anchor = Anchor.Fill });
        Lines = Add(new SceneObject("Lines") { Anchor = Anchor.Fill });
        sparks = [.. reels.Select(reel => Add(new Particles(stopSparks) { X = reel.X, Y = reel.Y - reel.Height / 2 + 14, Waits = true }))];
        Add(breath = new Image("machine/win-cell") { Width = CellWidth + FrameMargin, Height = reels[0].Height + FrameMargin, Active = false });
        WinShow = Add(new WinShow(lights) { Anchor = Anchor.Fill });
    }

    /// <summary>Behind the cabinet's front, so that its windows frame what is put here.</summary>
    public SceneObject Reels { get; }

    /// <summary>In front of the windows and behind the symbols that have won.</summary>
    public SceneObject Lines { get; }

    public WinShow WinShow { get; }

    public WinPanel WinPanel { get; }

    public BulbMood Mood
    {
        set => bulbs.Mood = value;
    }

    /// <summary>How dark the reels are behind what has won.</summary>
    public bool ReelsDimmed
    {
        set
        {
            foreach (var shade in shades) Dim(shade, value ? DimmedByWin : 0);
        }
    }

    /// <summary>The middle of a cell: reel 0 to 2 from the left, row 0 to 2 from below.</summary>
    public static Vector2 Cell(int reel, int row) => new((reel - 1) * ReelGap, LineY + (row - 1) * CellHeight);

    /// <summary>A reel has come to rest.</summary>
    public void Knock(int reel)
    {
        this.KillTweens(KnockId);
        Y = -KnockDepth;
        this.MoveYTo(0, .4f).Ease(Ease.OutElastic).Id(KnockId);
        sparks[reel].Play();
    }

    /// <summary>All looks at one reel, which decides whether there is a great win.</summary>
    public void HoldBreath(int reel)
    {
        Mood = BulbMood.Racing;
        Dim(dusk, DimmedStage);
        for (int i = 0; i < shades.Length; i++) Dim(shades[i], i == reel ? 0 : DimmedByBreath);
        (breath.X, breath.Y, breath.Active, breath.Opacity) = (shades[reel].X, shades[reel].Y, true, 0);
        breath.FadeTo(1, .18f).Loop(backAndForth: true);
        this.ScaleTo(Swelling, 1.8f).Id(BreathId);
    }

    public void BreatheOut()
    {
        if (!breath.Active) return;
        Dim(dusk, 0);
        ReelsDimmed = false;
        breath.KillTweens();
        breath.Active = false;
        this.KillTweens(BreathId);
        this.ScaleTo(1, .25f).Ease(Ease.OutBack);
    }

    static void Dim(SceneObject shade, float opacity)
    {
        shade.KillTweens();
        shade.FadeTo(opacity, .2f);
    }
}
