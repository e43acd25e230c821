namespace Hopreel.Common.Ui.Map.Habits;

/// <summary>At every tap, throws a picture to one of the fair's characters, which reacts to it.</summary>
sealed class Throwing(string picture) : Component
{
    /// <summary>How far the control point of the flight's curve is above the higher end of the curve, in world units.</summary>
    const float Pull = 6;

    const float Seconds = .8f;

    /// <summary>Degrees that the thrown picture turns during its flight.</summary>
    const float Tumbling = 540;

    protected override void OnStart() => Object.Get<TapReaction>()!.Tapped += Throw;

    void Throw()
    {
        var ground = Object.GetInParents<Fairground>()!;
        var friends = ground.GetAllInChildren<FairCharacter>();
        // The scenery of an offer may have no characters.
        if (friends.Count == 0)
            return;
        var friend = friends[App.Random.Range(0, friends.Count)];
        var (from, to) = (Object.Parent!.WorldPosition, friend.Mouth);
        var thrown = new Image(picture);
        ground.Insert(friend.Object.Parent!.SiblingIndex + 1, thrown);
        thrown.WorldPosition = from;
        thrown.RotateTo(Tumbling, Seconds).Ease(Ease.Linear);
        thrown
            .CurveTo([new((from.X + to.X) / 2, MathF.Max(from.Y, to.Y) + Pull), to], Seconds)
            .OnComplete(() =>
            {
                thrown.Destroy();
                friend.Act();
            });
    }
}
