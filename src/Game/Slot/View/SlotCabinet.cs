using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.Wins;
using SkiaSharp;

namespace Hopreel.Game.Slot.View;

/// <summary>The body of the slot machine: the cabinet with its windows for the reels, the sign, light bulbs, markers and the panel for wins.</summary>
public sealed class SlotCabinet : SceneObject
{
    const float SignY = 533,
        PanelY = -372,
        CrestY = 672,
        LineMargin = 24;

    /// <summary>How far the machine moves down for a moment when a reel stops.</summary>
    const float ShakeDepth = 9;

    /// <summary>The scale to which the machine grows while the last reel may complete a line.</summary>
    const float SuspenseScale = 1.035f;

    const float DimmedByWin = .3f,
        DimmedBySuspense = .42f,
        SuspenseDarkness = .5f;

    const string ShakeId = "knock",
        SuspenseId = "breath";

    static readonly SKColor shadow = new(0x5c, 0x16, 0x3a);

    static readonly ParticleStyle stopSparks = new("kit/spark")
    {
        Burst = 12,
        Lifetime = (.25f, .5f),
        Shape = ParticleShape.Line,
        Speed = (120, 520),
        Direction = 90,
        Spread = 70,
        Gravity = 900,
        Drag = 2,
        Size = (16, 46),
        Colours = [new SKColor(0xff, 0xf4, 0xd6), new SKColor(0xff, 0xd0, 0x2e)],
        Glow = true,
    };

    readonly BulbChain bulbs = new();
    readonly ScreenOverlay dusk;
    readonly Image[] shades;
    readonly Particles[] sparks;
    readonly Image suspenseFrame;
    readonly Label sign;

    /// <param name="keepSidesFree">Whether to leave out the bulbs and markers beside the reels, because other things need the space.</param>
    public SlotCabinet(ReelGrid grid, bool keepSidesFree = false)
    {
        (Anchor, SnapsToQuarterPixels) = (Anchor.Fill, true);
        var places = Enumerable.Range(0, grid.Reels).Select(reel => grid[reel]).ToArray();
        dusk = Add(
            new ScreenOverlay
            {
                Touchable = false,
                Colour = Styles.Night,
                Opacity = 0,
            }
        );
        Add(new Image("machine/cabinet-back"));
        for (int reel = 0; reel < grid.Reels; reel++)
        {
            Add(Face(places[reel]));
            for (int row = 1; row < grid.Rows; row++)
                Add(new Image("machine/reel-line") { Position = grid[reel, row] - new Vector2(0, grid.CellSize.Y / 2), Width = grid.CellSize.X - LineMargin });
        }
        Reels = Add(new SceneObject("Reels") { Anchor = Anchor.Fill });
        // To darken a reel, the reel's own picture is added again in front of the symbols, with a dark tint.
        shades = [.. places.Select(Face)];
        foreach (var shade in shades)
        {
            (shade.Tint, shade.Opacity) = (shadow, 0);
            Add(shade);
        }
        var curtains = Add(new SceneObject("Curtains") { Anchor = Anchor.Fill });
        var lights = Add(new SceneObject("Lights") { Anchor = Anchor.Fill });
        foreach (var place in places)
            Add(new Image("machine/reel-frame") { Position = place, Width = grid.Pitch });
        foreach (var place in places.Skip(1))
            Add(new Image("machine/reel-bar") { X = place.X - grid.Pitch / 2, Y = place.Y });
        foreach (var layer in ResourceManager.GetSettings<List<PlacedPicture>>("MachineLayers"))
        {
            if (keepSidesFree && MathF.Abs(layer.x) > ReelGrid.Width / 2 && MathF.Abs(layer.y - ReelGrid.MiddleY) < ReelGrid.Height / 2)
                continue;
            var image = Add(new Image(layer.name) { X = layer.x, Y = layer.y });
            if (layer.name == "machine/bulb-off")
                bulbs.Add(image);
        }
        AddComponent(bulbs);
        sign = Add(
            new Label("HOPREEL", Styles.Logo)
            {
                Y = SignY,
                Width = 640,
                Height = 130,
            }
        );
        Add(WinPanel = new WinPanel { Y = PanelY });
        Lines = Add(new SceneObject("Lines") { Anchor = Anchor.Fill });
        sparks =
        [
            .. places.Select(place =>
                Add(
                    new Particles(stopSparks with { Area = new(grid.CellSize.X - 40, 0) })
                    {
                        Position = place with { Y = place.Y - ReelGrid.Height / 2 + 14 },
                        WaitsForPlay = true,
                    }
                )
            ),
        ];
        Add(
            suspenseFrame = new Image("machine/win-cell")
            {
                Width = grid.CellSize.X + WinShow.FrameMargin,
                Height = ReelGrid.Height + WinShow.FrameMargin,
                Active = false,
            }
        );
        WinShow = Add(new WinShow(grid, curtains, lights) { Anchor = Anchor.Fill });

        Image Face(Vector2 place) => new("machine/reel") { Position = place, Width = grid.CellSize.X };
    }

    /// <summary>Layer for the reels. It is behind the front of the cabinet, which has a window for each reel.</summary>
    public SceneObject Reels { get; }

    /// <summary>Layer for the paylines, in front of the windows and behind the winning symbols.</summary>
    public SceneObject Lines { get; }

    public WinShow WinShow { get; }

    public WinPanel WinPanel { get; }

    public BulbMood Mood
    {
        set => bulbs.Mood = value;
    }

    /// <summary>Whether the reels are darkened behind the winning symbols.</summary>
    public bool ReelsDimmed
    {
        set
        {
            foreach (var shade in shades)
                Dim(shade, value ? DimmedByWin : 0);
        }
    }

    /// <summary>How dark everything around the machine is, from 0 to 1.</summary>
    public float BackgroundDarkness
    {
        set => Dim(dusk, value);
    }

    /// <summary>Whether the sign shows the name of the game. Its letters appear and disappear one by one.</summary>
    public bool IsGameNameShown
    {
        get;
        set
        {
            if (value == field)
                return;
            field = value;
            sign.KillTweens();
            sign.ShowLetters(hide: !value);
        }
    } = true;

    /// <summary>Lets symbols jump over the roof of the machine and drop into the panel.</summary>
    public void MakeSymbolsJump(IEnumerable<RayCaster> cells) => WinShow.Jump(cells, new(0, CrestY), new(0, PanelY));

    public void ShakeForStop(int reel)
    {
        this.KillTweens(ShakeId);
        Y = -ShakeDepth;
        this.MoveYTo(0, .4f).Ease(Ease.OutElastic).Id(ShakeId);
        sparks[reel].Play();
    }

    /// <summary>Draws attention to the last reel, which may complete a line with a reward: darkens everything else and lets the machine grow slowly.</summary>
    public void BeginSuspense(int reel)
    {
        Mood = BulbMood.Racing;
        Dim(dusk, SuspenseDarkness);
        for (int i = 0; i < shades.Length; i++)
            Dim(shades[i], i == reel ? 0 : DimmedBySuspense);
        (suspenseFrame.X, suspenseFrame.Y, suspenseFrame.Active, suspenseFrame.Opacity) = (shades[reel].X, shades[reel].Y, true, 0);
        suspenseFrame.FadeTo(1, .18f).Loop(backAndForth: true);
        this.ScaleTo(SuspenseScale, 1.8f).Id(SuspenseId);
    }

    public void EndSuspense()
    {
        if (!suspenseFrame.Active)
            return;
        Dim(dusk, 0);
        ReelsDimmed = false;
        suspenseFrame.KillTweens();
        suspenseFrame.Active = false;
        this.KillTweens(SuspenseId);
        this.ScaleTo(1, .25f).Ease(Ease.OutBack);
    }

    static void Dim(SceneObject shade, float opacity)
    {
        shade.KillTweens();
        shade.FadeTo(opacity, .2f);
    }
}
