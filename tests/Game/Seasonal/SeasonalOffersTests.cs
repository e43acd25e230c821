using Hopreel.Game.Shop.Offers;
using Hopreel.Game.Shop.Store;
using Hopreel.Tests.Game.Shop;

namespace Hopreel.Tests.Game.Seasonal;

public sealed class SeasonalOffersTests
{
    // It is Wednesday, 15 May, at noon. The season ends with the month, and the hunt with the week.
    [Theory]
    [InlineData("battle_pass_999", .6, "15 days")]
    [InlineData("battle_pass_999", .5, null)]
    [InlineData("sales_endless_treasure_1", .5, "2 days")]
    [InlineData("sales_endless_treasure_1", .1, null)]
    public void Nobody_is_told_to_save_for_what_goes_with_the_season_or_the_hunt_before_he_can_pay_it(string product, double aDay, string? wait)
    {
        using var game = GameHost.StartOnMap(prepare: () =>
            ResourceManager.GetSettings<StoreProductsData>().pocketMoney = new() { first = .99m, aDay = (decimal)aDay, most = 30 });
        SpecialOffersController.Instance!.Add(OfferTests.Shipped);
        game.Step(1);
        IapController.Instance!.BuyProductID(IapController.Instance.ProductsStorage.GetItemByProductKey(product)!);
        game.Step(1);
        Assert.True(game.Window("StoreSheet")!.GetAllBelow<Caption>().Exists(words => words.Text.Contains(wait ?? "ends before that is enough")));
    }
}
