using Hopreel.Tests.Game.Core.Content;

namespace Hopreel.Tests;

/// <summary>The pages outside the game that its owner may name.</summary>
static class OwnPages
{
    /// <summary>Names them all, but for those of the terms: the game has its own.</summary>
    public static void Name()
    {
        var settings = ResourceManager.GetGeneralSettings();
        (settings.supportAddress, settings.socialLinksPage, settings.updatePage) = ("help@example.com", "https://example.com/follow", "https://example.com/update");
        NameInTexts("RateUs.Link.Android", "https://example.com/rate");
    }

    public static void NameInTexts(string key, string address) => AssetBundlesLoader.Instance.AddLoadedBundle(key,
        Bundles.Of(("texts/en_language_all.xml", $"""<texts><entry name="{key}">{address}</entry></texts>""")));
}
