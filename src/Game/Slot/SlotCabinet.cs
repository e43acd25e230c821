using Hopreel.Engine.Motion;
using Hopreel.Game.Net.Content;
using Hopreel.Game.Ui.Visual;

namespace Hopreel.Game.Slot;

/// <summary>The machine's body: the cabinet with its windows for the reels, sign, bulbs, markers and the panel that counts wins.</summary>
public sealed class SlotCabinet : SceneObject
{
    /// <summary>The cell of a symbol, and the row of the line, from the cabinet's middle.</summary>
    public const float CellWidth = 256, CellHeight = 220, ReelGap = 272, LineY = 50;

    const float SignY = 533, PanelY = -372;

    readonly BulbChain bulbs = new();
    readonly Image line;

    public SlotCabinet()
    {
        Anchor = Anchor.Fill;
        var back = Add(new SceneObject("Back") { Anchor = Anchor.Fill });
        Reels = Add(new SceneObject("Reels") { Anchor = Anchor.Fill });
        var front = Add(new SceneObject("Front") { Anchor = Anchor.Fill });
        foreach (var layer in ResourceManager.GetResource<List<PlacedPicture>>("MachineLayers") ?? [])
        {
            var image = (layer.name is "machine/cabinet-back" or "machine/reel" ? back : front).Add(new Image(layer.name) { X = layer.x, Y = layer.y });
            if (layer.name == "machine/bulb-off") bulbs.Add(image);
        }
        AddComponent(bulbs);
        Add(new Label("HOPREEL", Styles.Logo) { Y = SignY, Width = 640, Height = 130 });
        Add(WinText = new Label("", Styles.Title) { Y = PanelY, Width = 560, Height = 90 });
        Add(line = new Image("machine/win-line") { Y = LineY, Width = 900, Height = CellHeight + 40, Active = false });
        Effects = Add(new SceneObject("Effects") { Anchor = Anchor.Fill });
    }

    /// <summary>Behind the cabinet's front, so that its windows frame what is put here.</summary>
    public SceneObject Reels { get; }

    /// <summary>In front of everything on the machine.</summary>
    public SceneObject Effects { get; }

    public Label WinText { get; }

    public BulbMood Mood
    {
        set => bulbs.Mood = value;
    }

    /// <summary>The middle of a cell: reel 0 to 2 from the left, row 0 to 2 from below.</summary>
    public static Vector2 Cell(int reel, int row) => new((reel - 1) * ReelGap, LineY + (row - 1) * CellHeight);

    /// <summary>Draws the line that has won, or takes it away.</summary>
    public void ShowLine(bool shown)
    {
        if (line.Active == shown) return;
        line.Active = shown;
        if (!shown) return;
        (line.Opacity, line.ScaleX) = (0, .8f);
        line.FadeTo(1, .15f);
        line.ScaleTo(1, .3f).Ease(Ease.OutBack);
    }
}
