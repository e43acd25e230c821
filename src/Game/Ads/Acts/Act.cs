namespace Hopreel.Game.Ads.Acts;

/// <summary>A short act of the fair with a joke in it. It begins as the curtain opens and lasts eight seconds at most.</summary>
abstract class Act : SceneObject
{
    /// <summary>Where the artists stand.</summary>
    protected const float Floor = -700;

    /// <param name="backdrop">The stage, if nothing is said.</param>
    protected Act(SceneObject? backdrop = null)
    {
        Anchor = Anchor.Fill;
        Add(backdrop ?? new Image("machine/backdrop") { Pivot = new(.5f, .329f), Y = -410, Components = [new FillsWindow()] });
    }

    protected sealed override void OnStart() => Run(Play());

    protected abstract IEnumerator<Wait> Play();

    protected static void Sound(string name) => AudioManager.Instance!.PlayAdSound(name);

    /// <summary>Everybody is glad.</summary>
    protected void Applaud()
    {
        Add(Sparkle.Confetti()).Y = Floor;
        Sound("applause");
    }
}
