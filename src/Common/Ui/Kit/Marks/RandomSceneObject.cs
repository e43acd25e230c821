namespace Hopreel.Common.Ui.Kit.Marks;

/// <summary>Shows one of its children at random, chosen each time it becomes active.</summary>
public sealed class RandomSceneObject : UIStateElement
{
    protected override void OnEnable() => SetState(App.Random.Range(0, Children.Count));
}
