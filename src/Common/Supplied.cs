namespace Hopreel.Common;

/// <summary>
/// A value that this code needs from a feature which it must not reference, because the feature is built on top of it. The feature supplies the value
/// when the game starts: <c>UIUserProfilePopup.Clan.Supply(() => new ProfileClan())</c>. Keep the holder in a static readonly field, and say there
/// which feature supplies the value.
/// </summary>
/// <param name="fallback">The value in a game without that feature.</param>
public sealed class Supplied<T>(T fallback)
{
    readonly PerRun<T> supplied = new(() => fallback);

    public T Value => supplied.Value;

    public void Supply(T value) => supplied.Value = value;
}
