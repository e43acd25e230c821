namespace Hopreel.Game.Core.Foundation;

/// <summary>A manager that is made when it is asked for and ends with its scene.</summary>
public abstract class SimpleSceneSingleton<T> : Component where T : SimpleSceneSingleton<T>, new()
{
    static readonly PerRun<T?> instance = new(() => null);

    public static T Instance =>
        instance.Value.OrNull() ?? (instance.Value = App.Root.Add(new SceneObject(typeof(T).Name)).AddComponent(new T()));
}
