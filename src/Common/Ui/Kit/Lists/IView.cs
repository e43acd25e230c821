namespace Hopreel.Common.Ui.Kit.Lists;

/// <summary>A row or card that shows one piece of data. The same object can show other data later, so that lists can reuse it.</summary>
public interface IView<in T>
{
    void Show(T data);
}
