namespace Hopreel.Engine.Interface;

/// <summary>Takes the length that a row or a column has left, and so pushes its neighbours apart.</summary>
public sealed class Space : SceneObject
{
    public Space()
    {
        (Width, Height) = (0, 0);
        AddComponent(new LayoutElement { Grow = 1 });
    }
}
