namespace Hopreel.Common.Ui.Map.Habits;

/// <summary>
/// Makes the characters on the map react when an object with this component, such as a bird, flies over them. Each character reacts at most once.
/// </summary>
sealed class NoticedByCharacters : Component
{
    /// <summary>Maximum horizontal distance at which a character reacts to the object, in world units.</summary>
    const float ReactionDistance = .5f;

    List<FairCharacter> characters = [];

    protected override void OnStart() => characters = Object.GetInParents<Fairground>()!.GetAllInChildren<FairCharacter>();

    protected override void OnUpdate()
    {
        float x = Object.WorldPosition.X;
        if (characters.Find(friend => MathF.Abs(friend.Mouth.X - x) < ReactionDistance) is not { } below)
            return;
        below.Act();
        characters.Remove(below);
    }
}
