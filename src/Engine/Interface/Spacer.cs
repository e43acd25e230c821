namespace Hopreel.Engine.Interface;

/// <summary>An empty object that takes the length left over in a row or a column, and so pushes its neighbours apart.</summary>
public sealed class Spacer : SceneObject
{
    public Spacer()
    {
        (Width, Height) = (0, 0);
        AddComponent(new LayoutElement { Grow = 1 });
    }
}
