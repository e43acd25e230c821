/*
 * Guards the links between settings: each name in a row must lead to a pack, a product on sale or
 * a window template. A running game supplies the loaded settings.
 */
using Hopreel.Game.Seasonal.Tournaments;
using Hopreel.Game.Seasonal.Treasure;
using Hopreel.Game.Shop.Offers;
using Hopreel.Tests.Game.Core.Settings;
using Hopreel.Tests.Game.Shop;

namespace Hopreel.Tests.Game.Seasonal;

public sealed class SeasonalRowsTests
{
    [Fact]
    public void Every_name_in_the_settings_refers_to_something_that_exists()
    {
        using var game = GameHost.StartOnMap();
        // The offers are added, and a step is run, before products are looked up below.
        SpecialOffersController.Instance.Add(OfferTests.Shipped);
        game.Step(1);
        var prizes = TournamentPrizes.Current;
        Rows.AssertNamesExist("TournamentPrizes", [.. prizes.players, .. prizes.clans, .. prizes.members], Rows.IsPack);
        Rows.AssertNamesExist("EndlessTreasurePresetSettings", EndlessTreasurePresetSettings.Current.steps.Select(row => row.productID), Rows.IsSold);
        // The offer of the golden ticket has its own window, which belongs to this feature.
        var looks = AssetBundlesLoader.Instance.GetSettingsAsset<Dictionary<string, SpecialOfferSO>>("SpecialOffers")!;
        // Several looks may share one window, so only the template's existence is checked.
        Rows.AssertNamesExist("SpecialOffers", looks.Values.Select(row => row.popupName), App.Templates.Has);
    }
}
