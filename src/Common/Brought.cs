namespace Hopreel.Common;

/// <summary>
/// A value that this code needs from a feature which it must not reference, because the feature is built on top of it. The feature supplies the value
/// when the game starts: <c>UIUserProfilePopup.Clan.Bring(() => new ProfileClan())</c>. Keep the holder in a static readonly field, and say there
/// which feature supplies the value.
/// </summary>
/// <param name="without">The value in a game without that feature.</param>
public sealed class Brought<T>(T without)
{
    readonly PerRun<T> brought = new(() => without);

    public T Value => brought.Value;

    public void Bring(T value) => brought.Value = value;
}
