/*
 * Lists what the players' part adds to the game: windows, a save part, managers, a settings row
 * and art.
 */
namespace Hopreel.Game.Social.Players;

/// <summary>The player's own profile, and what they see of other players.</summary>
public sealed class PlayersFeature : Feature
{
    public override WindowTemplate[] Windows =>
        [
            WindowTemplate.Of<UIUserProfilePopup>("UserProfilePopup"),
            WindowTemplate.Of<UIUserInputWindow>("UserInput"),
            WindowTemplate.Of<UIFacesPopup>("FacesPopup"),
        ];

    public override SavePart[] SaveParts => [SavePart.Of<ProfileData>("profileData")];

    /// <summary>
    /// These are methods, not calls, so reading the list creates nothing. PlayerPictures also
    /// preloads all faces when it is initialised.
    /// </summary>
    public override Action[] Managers => [RankingPlayers.EnsureCreated, PlayerPictures.EnsureCreated, OwnProfile.EnsureCreated];

    public override SceneObject[] SettingsObjects => [new AccountRow()];

    public override string[] PreloadedArtFolders => ["social"];
}
