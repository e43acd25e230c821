using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Map;
using Hopreel.Game.Shop;
using SkiaSharp;

namespace Hopreel.Game.Seasonal.Treasure;

/// <summary>
/// The ground below the fair, from the grass down to the deepest visible treasure. A mole with a lamp digs from one treasure to the next, and waits
/// beside the one that the player can take next.
/// </summary>
sealed class Burrow : SceneObject
{
    const int Layers = 4;
    const float LayerHeight = 1000,
        LayersRise = 40,
        SpaceBelowLast = 230,
        GrassY = -Tunnel.Surface + 26,
        SkyHeight = Tunnel.Surface + 60,
        HillY = -Tunnel.Surface + 52,
        TurfHeight = 130;
    const float MoleScale = .66f,
        MoleFoot = -84,
        LampWidth = 820,
        LampY = 60,
        LampOpacity = .4f;

    /// <summary>Seconds in which the mole shows its joy over a treasure.</summary>
    const float JoySeconds = 1.3f;

    /// <summary>Seconds that the mole needs to dig to the next treasure.</summary>
    const float DigSeconds = 1.3f;

    static readonly SKColor lampLight = new(0xff, 0xb0, 0x4a);

    readonly SceneObject sky = new("Sky")
    {
        Anchor = Anchor.TopWide,
        Pivot = new(.5f, 1),
        Height = SkyHeight,
        ClipRadius = 0,
    };
    readonly SceneObject earth = new("Earth") { Anchor = Anchor.Fill, CullsChildren = true },
        treasures = new("Treasures") { Anchor = Anchor.Fill, CullsChildren = true };

    // The grass is shown by a <c>Fairground</c>, so that it gets the same seasonal decorations as the map.
    readonly SceneObject turf = new("Turf")
    {
        Anchor = Anchor.TopWide,
        Y = GrassY,
        Height = TurfHeight,
        ClipRadius = 0,
        Children = [new Fairground([new() { name = "treasure/turf" }])],
    };
    readonly Tunnel tunnel = new();
    readonly Skeleton mole = new("mole") { Y = MoleFoot, Scale = MoleScale };
    readonly SceneObject guide = new("Guide") { Anchor = Anchor.Top };
    readonly SceneObject clods = Sparkle.Digging();

    public Burrow()
    {
        Anchor = Anchor.TopWide;
        sky.Add(new Fairground(EndlessTreasurePresetSettings.Current.surface));
        mole.Add(
            new Button
            {
                Name = "Mole",
                Anchor = Anchor.Fill,
                Silent = true,
                WhenClicked = Chat,
            }
        );
        guide.Add(
            new Image("kit/glow")
            {
                Y = LampY,
                Width = LampWidth,
                Height = LampWidth,
                Glow = true,
                Tint = lampLight,
                Opacity = LampOpacity,
            },
            clods,
            mole
        );
        Add(sky, earth, tunnel, new Image("treasure/heap") { Anchor = Anchor.Top, Y = HillY }, turf, treasures, guide);
    }

    /// <summary>Raised when a treasure or its button is tapped.</summary>
    public event Action<EndlessTreasureRewardItem>? Tapped;

    /// <summary>Index of the treasure beside the mole, from 0 on.</summary>
    public int MoleIndex { get; private set; }

    /// <summary>The treasure beside the mole.</summary>
    public EndlessTreasureRewardItem NextTreasure => GetTreasure(MoleIndex);

    static EndlessTreasureController Hunt => EndlessTreasureController.Instance;

    /// <summary>Shows the current state of the hunt, without animations.</summary>
    public void Show()
    {
        MoleIndex = Hunt.NextIndex;
        treasures.DestroyChildren();
        ExtendDown();
        MoveMole(MoleIndex);
        clods.Active = false;
        mole.Player.Play("idle");
    }

    /// <summary>Opens the treasure beside the mole, which then digs to the next one.</summary>
    /// <param name="onDigging">Called with the next treasure when the mole begins to dig.</param>
    public IEnumerator<Wait> DigToNext(Action<EndlessTreasureRewardItem> onDigging)
    {
        NextTreasure.Open();
        PlayMole("found", "TreasureChest");
        yield return Wait.Seconds(JoySeconds);
        NextTreasure.ReplaceWithFlag();
        ExtendDown();
        onDigging(GetTreasure(MoleIndex + 1));
        mole.Player.Play("dig");
        clods.Active = true;
        AudioManager.PlayUISound("dig");
        yield return Wait.For(Tweens.Value(MoleIndex, MoleIndex + 1, DigSeconds, MoveMole, this).Ease(Ease.InOutSine));
        clods.Active = false;
        MoleIndex++;
        NextTreasure.Uncover();
        PlayMole("found", "taskappear");
    }

    /// <summary>Shows that this treasure cannot be taken yet.</summary>
    public void ShowNotYet(EndlessTreasureRewardItem treasure)
    {
        treasure.ShowNotYet();
        PlayMole("no", "bubble");
    }

    /// <summary>
    /// If the next treasure costs money, the mole says that there will be more free ones. Players who wait, or who cannot buy anything, then know that
    /// it is worth coming back.
    /// </summary>
    public void HintAtFreeTreasures()
    {
        if (NextTreasure.CostsMoney)
            UIGameWindow.Instance!.ShowBubble(mole, ShopFeature.SellsForMoney ? "Treasure.MoreToCome" : "Treasure.StaysShut");
    }

    void Chat()
    {
        PlayMole("found", "rabbitClick");
        HintAtFreeTreasures();
    }

    void MoveMole(float index) => (tunnel.DugTo, guide.Position) = (index, Tunnel.GetPoint(index));

    void PlayMole(string clip, string sound)
    {
        AudioManager.PlayUISound(sound);
        mole.Player.Play(clip);
        mole.Player.Queue("idle");
    }

    EndlessTreasureRewardItem GetTreasure(int index) => (EndlessTreasureRewardItem)treasures.Children[index];

    // Adds treasures and earth, so that there is always more to see below the mole.
    void ExtendDown()
    {
        for (int index = treasures.Children.Count; index <= Hunt.LastVisibleIndex; index++)
        {
            EndlessTreasureRewardItem treasure = null!;
            treasure = treasures.Add(new EndlessTreasureRewardItem(index, () => Tapped.Raise(treasure)));
            treasure.Show(MoleIndex);
        }
        tunnel.LastIndex = Hunt.LastVisibleIndex;
        Height = SpaceBelowLast - Tunnel.GetPoint(tunnel.LastIndex).Y;
        for (int layer = earth.Children.Count; layer * LayerHeight < Height - Tunnel.Surface; layer++)
            earth.Add(
                new Image($"treasure/earth-{Math.Min(layer + 1, Layers)}")
                {
                    Anchor = Anchor.Top,
                    Pivot = new(.5f, 1),
                    Y = LayersRise - Tunnel.Surface - layer * LayerHeight,
                }
            );
    }
}
