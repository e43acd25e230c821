namespace Hopreel.Engine;

/// <summary>A scene on its way.</summary>
public sealed class SceneLoad : IPending
{
    readonly string name;
    readonly bool beside;

    internal SceneLoad(string name, bool beside)
    {
        this.name = name;
        this.beside = beside;
        App.After(0, Continue);
    }

    /// <summary>Whether the scene may replace the present one as soon as it is ready.</summary>
    public bool AllowActivation { get; set; } = true;

    public float Progress { get; private set; }

    public bool IsDone => Progress >= 1;

    void Continue()
    {
        if (Progress < .9f || !AllowActivation)
        {
            Progress = .9f;
            App.After(0, Continue);
            return;
        }
        Progress = 1;
        App.Scenes.Load(name, beside);
    }
}
