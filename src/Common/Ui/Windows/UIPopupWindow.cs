namespace Hopreel.Common.Ui.Windows;

/// <summary>A window that can report a result to the code that opened it, at most once for each opening.</summary>
public abstract class UIPopupWindow : UIBaseWindow
{
    Action<PopupCallbackParameters>? callback;
    int openings;

    /// <summary>Opens the popup now or, with <paramref name="queue"/>, when its turn comes. Drops the callback of an earlier opening.</summary>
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
    /// Reports the result and closes the popup. Only the first result of an opening counts. The callback may open the popup again, for example to let the
    /// player try again. The popup then stays open, with a short animation, or waits in the queue.
    /// </summary>
    public void CloseWindow(PopupCallbackParameters result)
    {
        if (!IsWindowVisible())
            return;
        int opening = openings;
        Report(result);
        if (openings == opening)
            CloseWindow();
        else if (IsWindowVisible())
        {
            UIMainController.Instance.Animations.PlayCloseAnimation(this);
            UIMainController.Instance.Animations.PlayOpenAnimation(this);
        }
    }

    public void CloseWindow(PopupCallbackType result) => CloseWindow(new PopupCallbackParameters(result));

    /// <summary>Closes the popup without reporting a result.</summary>
    public override void CloseWindow()
    {
        callback = null;
        base.CloseWindow();
    }

    public override void TryCloseWindowByEscapeButton()
    {
        if (!IsEscapePrevented && IsWindowCompletelyOpen())
            CloseWindow(PopupCallbackType.Denied);
    }

    /// <summary>Runs the callback, at most once for each opening. The popup is still open and on the stack at that moment.</summary>
    protected void Report(PopupCallbackParameters result) => Events.RaiseOnce(ref callback, result);
}
