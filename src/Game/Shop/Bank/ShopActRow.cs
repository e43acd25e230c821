using Hopreel.Common.Gifts;
using Hopreel.Game.Ads;

namespace Hopreel.Game.Shop.Bank;

/// <summary>Lets the player watch an act (a short show in place of an ad) and get a small gift for it. Meant for players who have no coins.</summary>
sealed class ShopActRow : ShopRow
{
    public ShopActRow()
    {
        Active = AdvertisementManager.Instance.SecondsUntilAct(PlayType.OnBankShop) != null;
        var watch = new KitSmallButton(ButtonColour.Orange, "AskAds.Watch", ButtonWidth);
        watch.AddComponent(new UIAdvertisementButton(PlayType.OnBankShop, watch.Word, () => UIOpenGiftBoxPopup.Give(GiftPack.Of("AdsGifts"))));
        Show(new KitIcon("icons/ads", PictureSide), percent: 0, watch, CreateText("Shop.Act"));
    }
}
