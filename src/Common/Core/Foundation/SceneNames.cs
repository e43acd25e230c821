/*
 * Holds the scenes' names as constants, so that callers share one spelling.
 */
namespace Hopreel.Common.Core.Foundation;

public static class SceneNames
{
    public const string Splash = "SplashScene";
    public const string Map = "MapScene";
}
