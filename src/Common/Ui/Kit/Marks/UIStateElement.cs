namespace Hopreel.Common.Ui.Kit.Marks;

/// <summary>
/// An object with several states. It has one child for each state, and shows only the child for the current state. At first, this is the first child.
/// </summary>
public class UIStateElement : SceneObject
{
    public int State { get; private set; }

    /// <summary>Shows the child for this state. A state without a child changes nothing.</summary>
    public void SetState(int state)
    {
        if (state < 0 || state >= Children.Count)
            return;
        State = state;
        for (int i = 0; i < Children.Count; i++)
            Children[i].Active = i == state;
    }

    protected override void OnCreate() => SetState(State);
}
