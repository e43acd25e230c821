/*
 * Fades a black cover in, and on reaching the open state runs the pending callback and at once
 * starts the closing fade.
 */
using SkiaSharp;

namespace Hopreel.Common.Ui.Windows;

/// <summary>Fades to black, runs a callback while nothing is visible, and fades in again.</summary>
public sealed class UIBlackScreen : UIBaseWindow
{
    Action? showBlackCallback;

    protected internal override bool IsCover => true;

    public void OpenWindow(Action showBlackCallback)
    {
        this.showBlackCallback = showBlackCallback;
        OpenWindow();
    }

    /// <summary>
    /// Ignores the back key, since closing during the fade-in would skip the open state and so the
    /// callback.
    /// </summary>
    public override void TryCloseWindowByEscapeButton() { }

    public override void SwitchState(WindowState state)
    {
        base.SwitchState(state);
        if (state != WindowState.Open)
            return;
        // Must come before closing, while the screen is still fully black.
        Events.RaiseOnce(ref showBlackCallback);
        CloseWindow();
    }

    protected internal override void Layout()
    {
        Add(new ScreenOverlay { Colour = SKColors.Black });
        WindowAnimation = new UIFadeWindowAnimation(this, openSeconds: .3f, closeSeconds: .4f);
    }
}
