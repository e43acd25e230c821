/*
 * Checks what the store tells a player whose pocket money does not yet cover a seasonal product.
 * The game starts with a chosen allowance, receives the offers and tries to buy, and the test then
 * searches the captions of the sheet.
 */
using Hopreel.Game.Shop.Offers;
using Hopreel.Game.Shop.Store;
using Hopreel.Tests.Game.Shop;

namespace Hopreel.Tests.Game.Seasonal;

public sealed class SeasonalOffersTests
{
    // The test begins at noon on Wednesday, 15 May. The season ends with the month, and the treasure hunt with the week.
    [Theory]
    [InlineData("battle_pass_999", .6, "15 days")]
    [InlineData("battle_pass_999", .5, null)]
    [InlineData("sales_endless_treasure_1", .5, "2 days")]
    [InlineData("sales_endless_treasure_1", .1, null)]
    public void The_store_says_how_long_to_save_only_if_the_offer_lasts_until_the_player_can_pay(string product, double aDay, string? wait)
    {
        // At .6 a day, 15 days bring 9, or 9.99 with the first .99. At .5 the same sum takes 18
        // days, which is past the end of May.
        using var game = GameHost.StartOnMap(prepare: () =>
            ResourceManager.GetSettings<StoreProductsData>().pocketMoney = new()
            {
                first = .99m,
                aDay = (decimal)aDay,
                most = 30,
            }
        );
        SpecialOffersController.Instance.Add(OfferTests.Shipped);
        game.Step(1);
        IapController.Instance.BuyProductID(IapController.Instance.ProductsStorage.GetItemByProductKey(product)!);
        game.Step(1);
        Assert.True(game.Window("StoreSheet")!.GetAllInChildren<Caption>().Exists(words => words.Text.Contains(wait ?? "This offer ends before")));
    }
}
