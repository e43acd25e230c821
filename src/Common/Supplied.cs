namespace Hopreel.Common;

/// <summary>
/// A value that shared code needs from a feature. The shared code must not reference the feature, because the feature is built on top of it. Instead, the
/// feature supplies the value when the game starts: <c>UIUserProfilePopup.Clan.Supply(() => new ProfileClan())</c>. Keep this object in a static readonly
/// field of the shared code, and say there which feature supplies the value.
/// </summary>
/// <param name="fallback">The value if the game does not have that feature.</param>
public sealed class Supplied<T>(T fallback)
{
    readonly PerRun<T> supplied = new(() => fallback);

    public T Value => supplied.Value;

    public void Supply(T value) => supplied.Value = value;
}
