namespace Hopreel.Game.Shop.Offers;

/// <summary>How an offer looks: a row of content/settings/SpecialOffers.json.</summary>
public sealed class SpecialOfferSO
{
    /// <summary>The window that shows it. As long as no feature brings a window of that name, the game is silent about the offer.</summary>
    public string popupName = "SpecialOfferPopup";

    public string titleTextKey = "", descriptionTextKey = "";

    /// <summary>Stands for it on the map.</summary>
    public string icon = "icons/offer";

    /// <summary>What stands under it there, unless that is a time that runs out.</summary>
    public string iconTextKey = "HUD.Icon.Offer";

    /// <summary>Its colour: red, violet or teal.</summary>
    public string curtain = "red";

    /// <summary>What is seen as the curtain opens, as in MapLayers.json.</summary>
    public List<PlacedPicture> scene = [];

    /// <summary>Null for what nobody has drawn.</summary>
    public static SpecialOfferSO? Of(SpecialOffer offer) =>
        AssetBundlesLoader.Instance.GetSettingsAsset<Dictionary<string, SpecialOfferSO>>("SpecialOffers")?.GetValueOrDefault(offer.AssetName);
}
