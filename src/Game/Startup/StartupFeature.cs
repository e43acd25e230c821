/*
 * Lists the startup windows as templates that pair a window type with a name, and registers the
 * splash scene as a factory, so no splash screen is built until that factory runs.
 */
namespace Hopreel.Game.Startup;

/// <summary>Everything between the start of the program and the map.</summary>
public sealed class StartupFeature : Feature
{
    public override WindowTemplate[] Windows =>
        [
            WindowTemplate.Of<UISceneLoadingScreen>("SceneLoadingScreen"),
            WindowTemplate.Of<UIAcceptTermsPopup>("AcceptTermsPopup"),
            WindowTemplate.Of<UIFirstLoadWindow>("FirstLoadWindow"),
            WindowTemplate.Of<UITitleGuestBook>("TitleGuestBook"),
        ];

    public override void Register() => App.Scenes.Register(SceneNames.Splash, () => new UISplashScreen());
}
