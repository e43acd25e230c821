namespace Hopreel.Game.Social.Players;

/// <summary>The player's own face, whoever plays now. What stands beside it hears of his name.</summary>
public sealed class PlayerAvatarUI : SceneObject
{
    readonly PlayerIcon face;

    public PlayerAvatarUI(float side)
    {
        Size = new(side);
        Add(face = new PlayerIcon(side));
    }

    /// <summary>Told whenever there is news of him.</summary>
    public Action<UserProfileS> Shown { get; init; } = _ => { };

    protected override void OnEnable()
    {
        OwnProfile.Instance!.Changed += Show;
        Show();
    }

    protected override void OnDisable()
    {
        if (OwnProfile.Instance is { } own) own.Changed -= Show;
    }

    void Show()
    {
        var player = OwnProfile.Instance!.Profile;
        face.Show(player);
        Shown(player);
    }
}
