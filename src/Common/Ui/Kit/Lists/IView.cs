namespace Hopreel.Common.Ui.Kit.Lists;

/// <summary>A row or card that shows one piece of data. It can be reused: it then gets other data to show.</summary>
public interface IView<in T>
{
    void Show(T data);
}
