namespace Hopreel.Common.Ui.Kit.Marks;

/// <summary>Something with several states. It has a child for each and shows one at a time, at first the first one.</summary>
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
