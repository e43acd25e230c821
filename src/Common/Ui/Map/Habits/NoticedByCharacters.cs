namespace Hopreel.Common.Ui.Map.Habits;

/// <summary>Makes the fair's characters react to its object when it flies over them, once each.</summary>
sealed class NoticedByCharacters : Component
{
    /// <summary>How near it must be for a character to react: horizontal distance in world units.</summary>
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
