namespace Hopreel.Common.Ui.Windows;

/// <summary>A window that reports one result for each opening, to whoever opened it.</summary>
public abstract class UIPopupWindow : UIBaseWindow
{
    Action<PopupCallbackParameters>? callback;
    int openings;

    /// <summary>Opens it now, or when its turn comes. A callback of an earlier opening is dropped.</summary>
    public void OpenPopup(Action<PopupCallbackParameters>? callback = null, bool queue = false)
    {
        if (queue)
        {
            UIMainController.Instance.OpenInQueue(this, () => OpenPopup(callback));
            return;
        }
        this.callback = callback;
        OpenWindow();
    }

    public override void OpenWindow()
    {
        openings++;
        base.OpenWindow();
    }

    /// <summary>
    /// Reports the result and closes. Only the first result of an opening counts. Whoever hears it may open the popup again,
    /// as "try again" does: then it stays, with a little jump, or waits for its turn.
    /// </summary>
    public void CloseWindow(PopupCallbackParameters result)
    {
        if (!IsWindowVisible()) return;
        int opening = openings;
        Report(result);
        if (openings == opening) CloseWindow();
        else if (IsWindowVisible())
        {
            UIMainController.Instance.Animations.PlayCloseAnimation(this);
            UIMainController.Instance.Animations.PlayOpenAnimation(this);
        }
    }

    public void CloseWindow(PopupCallbackType result) => CloseWindow(new PopupCallbackParameters(result));

    /// <summary>Closes without a word to whoever opened it.</summary>
    public override void CloseWindow()
    {
        callback = null;
        base.CloseWindow();
    }

    public override void TryCloseWindowByEscapeButton()
    {
        if (!IsEscapePrevented && IsWindowCompletelyOpen()) CloseWindow(PopupCallbackType.Denied);
    }

    /// <summary>Calls back at most once, while the popup is still open and on the stack.</summary>
    protected void Report(PopupCallbackParameters result) => Events.RaiseOnce(ref callback, result);
}
