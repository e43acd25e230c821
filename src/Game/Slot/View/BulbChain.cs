namespace Hopreel.Game.Slot.View;

/// <summary>How the light bulbs around the slot machine blink.</summary>
public enum BulbMood
{
    /// <summary>The reels stand still.</summary>
    Calm,

    /// <summary>The reels turn.</summary>
    Running,

    /// <summary>Only the last reel still turns, and it may complete a line with a reward.</summary>
    Racing,

    /// <summary>The player has won, or has reached a new level.</summary>
    Cheering,

    /// <summary>All bulbs are off for a moment of suspense before a celebration.</summary>
    Off,
}

/// <summary>The light bulbs around the cabinet. The light runs along them in the order in which they were added.</summary>
sealed class BulbChain : Component
{
    readonly List<Image> bulbs = [];
    readonly Picture on = App.Art.Get("machine/bulb-on"),
        off = App.Art.Get("machine/bulb-off");
    int shownBeat = -1;

    public BulbMood Mood { get; set; }

    public void Add(Image bulb)
    {
        bulb.Add(new Image("machine/bulb-glow") { Glow = true, Opacity = 0 });
        bulbs.Add(bulb);
    }

    protected override void OnUpdate()
    {
        float beats = Mood switch
        {
            BulbMood.Calm => 2.5f,
            BulbMood.Running => 12,
            BulbMood.Racing => 26,
            _ => 7,
        };
        int beat = (int)(App.Clock.Now * beats);
        if (beat == shownBeat)
            return;
        shownBeat = beat;
        for (int i = 0; i < bulbs.Count; i++)
        {
            bool lit = Mood switch
            {
                BulbMood.Cheering => (i + beat) % 2 == 0,
                BulbMood.Off => false,
                BulbMood.Racing => (i - beat % 6 + 6) % 6 < 3,
                _ => (i - beat % 4 + 4) % 4 == 0,
            };
            bulbs[i].Picture = lit ? on : off;
            bulbs[i].Children[0].Opacity = lit ? 1 : 0;
        }
    }
}
