/*
 * Checks how a purchase history counts money, days, bought offers and viewed offers. Each test
 * starts a map host, whose Skip moves the time, and then works on an IAPHistory of its own. The
 * asserts build on the purchases and skips made before them, so their order matters.
 */
namespace Hopreel.Tests.Game.Core.State;

public sealed class IAPHistoryTests
{
    const int Day = DateTimeUtils.SECONDS_IN_DAY;

    [Fact]
    public void Only_a_larger_purchase_makes_a_depositor_and_a_new_version_of_an_offer_is_not_bought_yet()
    {
        using var game = GameHost.StartOnMap();
        var history = new IAPHistory();
        history.AddNewPurchase("small", .99f, offerVersion: 1);
        history.AddNewPurchase("small", 1.99f, offerVersion: 1);
        Assert.False(history.IsDepositor());
        history.AddNewPurchase("larger", 2.99f, offerVersion: 0);
        history.AddNewPurchase("small", .99f, offerVersion: 1);
        Assert.True(history.IsDepositor());
        // The four prices add up to 6.96, which is rounded up to 7. The three purchases of "small"
        // share one entry, so the list holds two.
        Assert.Equal((7, 2), (history.GetTotalMoneySpentCeil(), history._itemsList.Count));

        Assert.True(history.IsProductPurchased("small", offerVersion: 1));
        Assert.False(history.IsProductPurchased("small", offerVersion: 2));
        Assert.False(history.IsProductPurchased("another"));
    }

    [Fact]
    public void Days_count_from_the_last_purchase_and_an_offer_counts_as_viewed_today_until_midnight()
    {
        using var game = GameHost.StartOnMap();
        var history = new IAPHistory();
        game.Skip(TimeSpan.FromSeconds(Day - 2));
        Assert.Equal(0, history.GetDaysWithoutPurchase());
        game.Skip(TimeSpan.FromSeconds(2));
        Assert.Equal((1, 1), (history.GetDaysWithoutPurchase(), history.GetDaysFromFirstLaunch()));
        history.AddNewPurchase("key", 1, 0);
        history.AddOfferView("offer", 3);
        // A purchase restarts only the count of days without one; the count from the first launch
        // goes on.
        Assert.Equal((0, 1), (history.GetDaysWithoutPurchase(), history.GetDaysFromFirstLaunch()));

        Assert.True(history.IsOfferViewedToday("offer", 3));
        Assert.False(history.IsOfferViewed("offer", 4));
        game.Skip(TimeSpan.FromDays(1));
        Assert.False(history.IsOfferViewedToday("offer", 3));
        Assert.True(history.IsOfferViewed("offer", 3));
        history.AddOfferView("offer", 3);
        Assert.True(history.IsOfferViewedToday("offer", 3));

        // The clock was a year ahead at the last purchase.
        history.LastPurchaseUnixTime += 365 * Day;
        // A purchase dated in the future gives 0, not a negative number. One day later the count
        // is 1, so it restarts from the present instead of waiting out the year.
        Assert.Equal(0, history.GetDaysWithoutPurchase());
        game.Skip(TimeSpan.FromDays(1));
        Assert.Equal(1, history.GetDaysWithoutPurchase());
    }
}
