namespace Hopreel.Game.Ui.Visual;

/// <summary>Keeps a backdrop as large as the window shows, whatever its shape.</summary>
public sealed class TextureScreentAdapter : Component
{
    protected override void OnEnable()
    {
        App.Screen.Resized += Cover;
        Cover();
    }

    protected override void OnDisable() => App.Screen.Resized -= Cover;

    void Cover()
    {
        var visible = App.Screen.VisibleSize;
        Object.Scale = Math.Max(1, Math.Max(visible.X / Object.Width, visible.Y / Object.Height));
    }
}
