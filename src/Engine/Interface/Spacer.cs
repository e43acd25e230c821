namespace Hopreel.Engine.Interface;

/// <summary>An empty object that fills the free length of a row or a column, and so pushes the objects on both sides apart.</summary>
public sealed class Spacer : SceneObject
{
    public Spacer()
    {
        (Width, Height) = (0, 0);
        AddComponent(new LayoutElement { Grow = 1 });
    }
}
