namespace Hopreel.Common.Ui.Kit.Lists;

/// <summary>A row or card that shows one piece of data, and other data when it is given that.</summary>
public interface IView<in T>
{
    void Show(T data);
}
