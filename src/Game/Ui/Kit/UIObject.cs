namespace Hopreel.Game.Ui.Kit;

/// <summary>A row or card that shows one piece of data, its origin, and draws itself when it is given one.</summary>
public abstract class UIObject<T> : SceneObject
{
    T? origin;

    public T? Origin
    {
        get => origin;
        set
        {
            origin = value;
            OnOriginSet();
        }
    }

    protected virtual void OnOriginSet() { }
}
