using Hopreel.Game.Seasonal.Tournaments;
using Hopreel.Game.Seasonal.Treasure;
using Hopreel.Game.Shop.Offers;
using Hopreel.Tests.Game.Core.Settings;
using Hopreel.Tests.Game.Shop;

namespace Hopreel.Tests.Game.Seasonal;

public sealed class SeasonalRowsTests
{
    [Fact]
    public void What_a_row_names_of_others_is_there()
    {
        using var game = GameHost.StartOnMap();
        SpecialOffersController.Instance!.Add(OfferTests.Shipped);
        game.Step(1);
        var prizes = TournamentPrizes.Current;
        Rows.AssertKnown("TournamentPrizes", [.. prizes.players, .. prizes.clans, .. prizes.members], Rows.IsPack);
        Rows.AssertKnown("EndlessTreasurePresetSettings", EndlessTreasurePresetSettings.Current.steps.Select(row => row.productID), Rows.IsSold);
        // The golden ticket has a window of its own here.
        var looks = AssetBundlesLoader.Instance.GetSettingsAsset<Dictionary<string, SpecialOfferSO>>("SpecialOffers")!;
        Rows.AssertKnown("SpecialOffers", looks.Values.Select(row => row.popupName), App.Templates.Has);
    }
}
