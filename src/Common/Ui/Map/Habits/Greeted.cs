namespace Hopreel.Common.Ui.Map.Habits;

/// <summary>Those over whom it flies look up and greet it.</summary>
sealed class Greeted : Component
{
    /// <summary>How far to a side somebody notices it, in world units.</summary>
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
