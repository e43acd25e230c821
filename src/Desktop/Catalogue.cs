using Hopreel.Game;

namespace Hopreel.Desktop;

/// <summary>Everything that can be shown by name.</summary>
public static class Catalogue
{
    public const string FirstScene = "DemoScene";

    public static void Fill()
    {
        HopreelGame.Register();
        App.Scenes.Register("DemoScene", () => new DemoScene());
    }
}
