using Hopreel.Tests.Game.Core.Content;

namespace Hopreel.Tests;

/// <summary>Sets the addresses of web pages outside the game, such as the support page. They are empty in the game's own settings.</summary>
static class WebPages
{
    /// <summary>Sets all addresses except those of the terms and the privacy policy, for which the game has pages of its own.</summary>
    public static void SetAll()
    {
        var settings = ResourceManager.GetGeneralSettings();
        (settings.supportAddress, settings.socialLinksPage, settings.updatePage) = (
            "help@example.com",
            "https://example.com/follow",
            "https://example.com/update"
        );
        SetInTexts("RateUs.Link.Android", "https://example.com/rate");
    }

    public static void SetInTexts(string key, string address) =>
        AssetBundlesLoader.Instance.AddLoadedBundle(
            key,
            Bundles.Of(("texts/en_language_all.xml", $"""<texts><entry name="{key}">{address}</entry></texts>"""))
        );
}
