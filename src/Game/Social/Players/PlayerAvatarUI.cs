namespace Hopreel.Game.Social.Players;

/// <summary>The local player's face. It is always up to date, and reports changes of the profile to the elements around it.</summary>
public sealed class PlayerAvatarUI : SceneObject
{
    readonly PlayerIcon face;

    public PlayerAvatarUI(float side)
    {
        Size = new(side);
        Add(face = new PlayerIcon(side));
    }

    /// <summary>Called with the local player's profile when this element appears, and whenever the profile has changed.</summary>
    public Action<UserProfileS> WhenChanged { get; init; } = _ => { };

    protected override void OnEnable()
    {
        OwnProfile.Instance.Changed += Show;
        Show();
    }

    protected override void OnDisable()
    {
        if (OwnProfile.Instance is { } own)
            own.Changed -= Show;
    }

    void Show()
    {
        var player = OwnProfile.Instance.Profile;
        face.Show(player);
        WhenChanged(player);
    }
}
