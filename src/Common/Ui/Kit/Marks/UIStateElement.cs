namespace Hopreel.Common.Ui.Kit.Marks;

/// <summary>Something with several looks: it shows one of its children at a time, at first the first.</summary>
public class UIStateElement : SceneObject
{
    public int State { get; private set; }

    /// <summary>A look that it does not have changes nothing.</summary>
    public void SetState(int state)
    {
        if (state < 0 || state >= Children.Count) return;
        State = state;
        for (int i = 0; i < Children.Count; i++) Children[i].Active = i == state;
    }

    protected override void OnCreate() => SetState(State);
}
