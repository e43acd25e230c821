namespace Hopreel.Common.Ui.Map.Habits;

/// <summary>What a picture or a character does by itself, and what it does at a tap.</summary>
public sealed class PictureHabits
{
    /// <summary>Degrees that the picture turns per second.</summary>
    public float turns;

    /// <summary>How far the picture moves up and down from its place.</summary>
    public float bobs;

    /// <summary>Seconds in which the picture moves up and down once.</summary>
    public float bobSeconds = 5;

    /// <summary>
    /// How far below its place the picture hides. It comes up now and then and, if it has a <see cref="sound"/> or <see cref="acts"/>, at a tap.
    /// </summary>
    public float hides;

    /// <summary>Degrees that the picture swings to each side, as if it hung from its upper edge.</summary>
    public float swings;

    /// <summary>Seconds in which the picture turns once, like the light of a lighthouse.</summary>
    public float sweeps;

    public bool waves,
        flickers,
        wanders;

    /// <summary>The sound that the picture makes at a tap; "" for none.</summary>
    public string sound = "";

    /// <summary>
    /// Key of a text that the picture shows at a tap; "" for none. Ignored if there is no <see cref="sound"/>, or if there are <see cref="acts"/>.
    /// </summary>
    public string word = "";

    /// <summary>
    /// Name of the effect that comes out of the picture at a tap; "" for none. Ignored if there is no <see cref="sound"/>, or if there are <see cref="acts"/>.
    /// </summary>
    public string spills = "";

    /// <summary>How far above the middle of the picture the effect <see cref="spills"/> appears.</summary>
    public float spillY;

    /// <summary>
    /// Name of another picture, which this one throws to one of the map's characters at a tap; "" for none. Needs a <see cref="sound"/> or <see cref="acts"/>.
    /// </summary>
    public string throws = "";

    /// <summary>Whether the picture swells while the player holds it, until it bursts. Needs a <see cref="sound"/> or <see cref="acts"/>.</summary>
    public bool swells;

    /// <summary>The clip that a character plays at rest.</summary>
    public string rests = "";

    /// <summary>The clips that a character plays now and then and at a tap.</summary>
    public string[] acts = [];

    /// <summary>
    /// Whether a character tells the player a tip at a tap. Needs a <see cref="sound"/> or <see cref="acts"/>, and a clip with the name "speak".
    /// </summary>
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
        // Without these, the thing does not react to the player's finger.
        if (sound == "" && acts.Length == 0)
            return;
        if (throws != "")
            thing.AddComponent(new Throwing(throws));
        if (swells)
            thing.AddComponent(new Swelling());
        if (chats)
            thing.AddComponent(new Chatty(rests));
    }
}
