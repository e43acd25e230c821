namespace Hopreel.Common.Ui.Map.Habits;

/// <summary>What a picture or a character does by itself, and what it does at a tap.</summary>
public sealed class PictureHabits
{
    /// <summary>Degrees that it turns per second.</summary>
    public float turns;

    /// <summary>How far it moves up and down, and the seconds for once up and down.</summary>
    public float bobs,
        bobSeconds = 5;

    /// <summary>How far below its place it hides. It comes up now and then, and at every tap.</summary>
    public float hides;

    /// <summary>Degrees that it swings to each side, hanging from its upper edge.</summary>
    public float swings;

    /// <summary>Seconds for one turn, like the light of a lighthouse.</summary>
    public float sweeps;

    public bool waves,
        flickers,
        wanders;

    /// <summary>The sound that it makes at a tap, and the key of a text that it shows then. The text needs a sound.</summary>
    public string sound = "",
        word = "";

    /// <summary>Name of the effect that comes out of it at a tap, and how far above its middle that happens.</summary>
    public string spills = "";

    /// <inheritdoc cref="spills"/>
    public float spillY;

    /// <summary>The picture that it throws to one of the fair's characters at a tap.</summary>
    public string throws = "";

    /// <summary>Whether it swells while the player holds it, until it bursts.</summary>
    public bool swells;

    /// <summary>A character's clips: the one that it plays at rest, and those that it plays now and then and at a tap.</summary>
    public string rests = "";

    /// <inheritdoc cref="rests"/>
    public string[] acts = [];

    /// <summary>Whether the character tells a tip at a tap. It needs the clip "speak".</summary>
    public bool chats;

    public void AddComponentsTo(SceneObject thing)
    {
        if (turns != 0)
            thing.AddComponent(new Turning(turns));
        if (swings > 0)
            thing.AddComponent(new Swinging(swings));
        if (sweeps > 0)
            thing.AddComponent(new Sweeping(sweeps));
        if (waves)
            thing.AddComponent(new Waving());
        if (flickers)
            thing.AddComponent(new Flickering());
        if (wanders)
            thing.AddComponent(new Wandering());
        if (bobs > 0)
            thing.AddComponent(new Bobbing { Reach = bobs, Seconds = bobSeconds });
        if (acts.Length > 0)
            thing.AddComponent(new FairCharacter(sound, rests, acts));
        else if (sound != "")
            thing.AddComponent(new TapReaction(sound, spills) { SpillY = spillY, Word = word });
        if (hides > 0)
            thing.AddComponent(new Hiding(hides));
        if (throws != "")
            thing.AddComponent(new Throwing(throws));
        if (swells)
            thing.AddComponent(new Swelling());
        if (chats)
            thing.AddComponent(new Chatty(rests));
    }
}
