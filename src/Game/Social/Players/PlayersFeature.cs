namespace Hopreel.Game.Social.Players;

/// <summary>The player's own profile, and what they see of other players.</summary>
public sealed class PlayersFeature : Feature
{
    public override WindowTemplate[] Windows =>
    [
        WindowTemplate.Of<UIUserProfilePopup>("UserProfilePopup"), WindowTemplate.Of<UIUserInputWindow>("UserInput"),
        WindowTemplate.Of<UIFacesPopup>("FacesPopup"),
    ];

    public override SavePart[] Save => [SavePart.Of<ProfileData>("profileData")];

    public override Action[] Managers => [RankingPlayers.Wake, PlayerPictures.Wake, OwnProfile.Wake];

    public override SceneObject[] InSettings => [new AccountRow()];

    public override string[] Pictures => ["social"];
}
