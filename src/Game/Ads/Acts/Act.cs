using Hopreel.Common.Ui.Map;

namespace Hopreel.Game.Ads.Acts;

/// <summary>Base of all acts, which are short funny scenes in place of ads. An act begins when the curtain opens, and lasts eight seconds at most.</summary>
abstract class Act : SceneObject
{
    /// <summary>Y position of the floor on which the characters stand.</summary>
    protected const float Floor = -700;

    /// <param name="backdrop">Null for the usual stage.</param>
    protected Act(SceneObject? backdrop = null)
    {
        Anchor = Anchor.Fill;
        Add(backdrop ?? new FairBackdrop());
    }

    protected sealed override void OnStart() => Run(Play());

    protected abstract IEnumerator<Wait> Play();

    protected static void Sound(string name) => AudioManager.Instance.PlayAdSound(name);

    /// <summary>Shows confetti and plays applause, at the end of an act.</summary>
    protected void Applaud()
    {
        Add(Sparkle.Confetti()).Y = Floor;
        Sound("applause");
    }
}
