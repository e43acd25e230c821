namespace Hopreel.Common.Ui.Map.Habits;

/// <summary>What something at the fair does by itself, and what when it is tapped.</summary>
public sealed class PictureHabits
{
    /// <summary>Degrees that it turns in a second.</summary>
    public float turns;

    /// <summary>How far it rises and sinks, and the seconds there and back.</summary>
    public float bobs, bobSeconds = 5;

    /// <summary>How far below its place it hides. From there it looks out now and then, and at every tap.</summary>
    public float hides;

    /// <summary>Degrees to each side that it swings, held at its upper edge.</summary>
    public float swings;

    /// <summary>Seconds in which it turns around once, like the light of a lighthouse.</summary>
    public float sweeps;

    public bool waves, flickers, wanders;

    /// <summary>It answers taps with a sound, and with a word if it has the key of one.</summary>
    public string sound = "", word = "";

    /// <summary>The effect that flies out of it then, and how far above its middle.</summary>
    public string spills = "";

    /// <inheritdoc cref="spills"/>
    public float spillY;

    /// <summary>The picture of what it throws to those who live at the fair.</summary>
    public string throws = "";

    /// <summary>It swells under a finger until it bursts.</summary>
    public bool swells;

    /// <summary>A character's clips: how it rests, and what it does now and then and when it is tapped.</summary>
    public string rests = "";

    /// <inheritdoc cref="rests"/>
    public string[] acts = [];

    /// <summary>It has tips for whoever taps it, and the clip "speak".</summary>
    public bool chats;

    public void GiveTo(SceneObject thing)
    {
        if (turns != 0) thing.AddComponent(new Turning(turns));
        if (swings > 0) thing.AddComponent(new Swinging(swings));
        if (sweeps > 0) thing.AddComponent(new Sweeping(sweeps));
        if (waves) thing.AddComponent(new Waving());
        if (flickers) thing.AddComponent(new Flickering());
        if (wanders) thing.AddComponent(new Wandering());
        if (bobs > 0) thing.AddComponent(new Bobbing { Reach = bobs, Seconds = bobSeconds });
        if (acts.Length > 0) thing.AddComponent(new Lively(sound, rests, acts));
        else if (sound != "") thing.AddComponent(new Springy(sound, spills) { SpillY = spillY, Word = word });
        if (hides > 0) thing.AddComponent(new Hiding(hides));
        if (throws != "") thing.AddComponent(new Throwing(throws));
        if (swells) thing.AddComponent(new Swelling());
        if (chats) thing.AddComponent(new Chatty(rests));
    }
}
