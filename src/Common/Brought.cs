namespace Hopreel.Common;

/// <summary>
/// What is needed here of a feature that is not known here, since it stands on this. That feature brings it as the game starts:
/// <c>UIUserProfilePopup.Clan.Bring(() => new ProfileClan())</c>. Keep the holder in a static readonly field, and say who brings it.
/// </summary>
/// <param name="without">Holds in a game without that feature.</param>
public sealed class Brought<T>(T without)
{
    readonly PerRun<T> brought = new(() => without);

    public T Value => brought.Value;

    public void Bring(T value) => brought.Value = value;
}
