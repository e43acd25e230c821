namespace Hopreel.Common.Ui.Kit.Panels;

/// <summary>Keeps a backdrop as large as the window shows, whatever its shape.</summary>
public sealed class FillsWindow : Component
{
    /// <summary>Beyond this shape the sides stay empty: the picture would blur.</summary>
    const float Widest = 3 / 4f;

    protected override void OnEnable()
    {
        App.Screen.Resized += Cover;
        Cover();
    }

    protected override void OnDisable() => App.Screen.Resized -= Cover;

    void Cover()
    {
        var visible = App.Screen.VisibleSize;
        visible.X = Math.Min(visible.X, visible.Y * Widest);
        Object.Scale = Math.Max(1, Math.Max(visible.X / Object.Width, visible.Y / Object.Height));
    }
}
