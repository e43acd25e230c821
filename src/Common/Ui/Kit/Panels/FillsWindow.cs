namespace Hopreel.Common.Ui.Kit.Panels;

/// <summary>Enlarges a backdrop so that it fills the program's window. In very wide windows, the sides stay empty.</summary>
public sealed class FillsWindow : Component
{
    /// <summary>
    /// Maximum width that the backdrop is enlarged to fill, as a share of the window's height. The picture would blur if it were enlarged further.
    /// </summary>
    const float MaxAspectRatio = 3 / 4f;

    protected override void OnEnable()
    {
        App.Screen.Resized += ScaleToWindow;
        ScaleToWindow();
    }

    protected override void OnDisable() => App.Screen.Resized -= ScaleToWindow;

    void ScaleToWindow()
    {
        var visible = App.Screen.VisibleSize;
        visible.X = Math.Min(visible.X, visible.Y * MaxAspectRatio);
        Object.Scale = Math.Max(1, Math.Max(visible.X / Object.Width, visible.Y / Object.Height));
    }
}
