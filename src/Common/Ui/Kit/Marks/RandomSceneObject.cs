namespace Hopreel.Common.Ui.Kit.Marks;

/// <summary>Shows another of its children each time it appears.</summary>
public sealed class RandomSceneObject : UIStateElement
{
    protected override void OnEnable() => SetState(App.Random.Range(0, Children.Count));
}
