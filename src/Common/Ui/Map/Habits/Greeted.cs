namespace Hopreel.Common.Ui.Map.Habits;

/// <summary>Makes the fair's characters react to its object when it flies over them, once each.</summary>
sealed class Greeted : Component
{
    /// <summary>How near it must be for a character to react: horizontal distance in world units.</summary>
    const float Near = .5f;

    List<Lively> friends = [];

    protected override void OnStart() => friends = Object.GetAbove<Fairground>()!.GetAllBelow<Lively>();

    protected override void OnUpdate()
    {
        float x = Object.WorldPosition.X;
        if (friends.Find(friend => MathF.Abs(friend.Mouth.X - x) < Near) is not { } below) return;
        below.Act();
        friends.Remove(below);
    }
}
