namespace Hopreel.Game.Shop.Offers;

/// <summary>How an offer looks: a row of content/settings/SpecialOffers.json.</summary>
public sealed class SpecialOfferSO
{
    /// <summary>Name of the window that shows the offer. If no feature has a window of that name, the game does not show the offer.</summary>
    public string popupName = "SpecialOfferPopup";

    public string titleTextKey = "",
        descriptionTextKey = "";

    /// <summary>The offer's icon on the map.</summary>
    public string icon = "icons/offer";

    /// <summary>Key of the text below the icon. Null for the usual one. If the offer has an end, the time left is shown there instead.</summary>
    public string? iconTextKey;

    /// <summary>Colour of the stage's curtain: red, violet or teal.</summary>
    public string curtain = "red";

    /// <summary>The scene behind the curtain, in the format of MapLayers.json.</summary>
    public List<PlacedPicture> scene = [];

    /// <summary>Returns the look of an offer. Null if the settings do not describe it.</summary>
    public static SpecialOfferSO? Of(SpecialOffer offer) =>
        AssetBundlesLoader.Instance.GetSettingsAsset<Dictionary<string, SpecialOfferSO>>("SpecialOffers")?.GetValueOrDefault(offer.AssetName);
}
