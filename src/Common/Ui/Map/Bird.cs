namespace Hopreel.Common.Ui.Map;

/// <summary>A flapping bird, which its parent moves. At a tap it chirps and turns a somersault.</summary>
public sealed class Bird : Button
{
    const float FramesPerSecond = 12,
        SomersaultSeconds = .6f;

    static readonly string[] flapping = ["world/bird-1", "world/bird-2", "world/bird-3", "world/bird-2"];

    public Bird()
        : base(flapping[0])
    {
        (Name, Silent) = ("Bird", true);
        this.ShowFrames(FramesPerSecond, flapping).Loop();
    }

    protected override void OnClick()
    {
        AudioManager.PlaySceneSound("chirp");
        this.RotateTo(360, SomersaultSeconds).OnComplete(() => Rotation = 0);
    }
}
