using Hopreel.Game.Gifts;
using Hopreel.Game.Seasonal.Tournaments;
using Hopreel.Tests.Game.Net;

namespace Hopreel.Tests.Game.Seasonal;

public sealed class TournamentTests : OnlineGameTest
{
    static Tournament Cup => TournamentsController.Instance!.Star;

    [Fact]
    public void A_player_takes_part_collects_and_takes_what_it_has_brought()
    {
        clock.Now = new(2030, 5, 6, 9, 0, 0, TimeSpan.Zero);
        using var game = StartOnline(folder);
        StorageController.Progress.Level = StorageController.Progress.HighestLevel = 30;
        StorageController.Progress.HeldBack.Clear();
        game.WaitFor(() => Cup.IsRunning);
        game.Choose("HUD.Icon.StarTour").Choose("Go").WaitFor(() => Cup.IsEnrolled);

        // The first stars bring a gift.
        int carrots = GameHost.Owned(SoftCurrencyType.Carrot);
        Cup.Count.Add(5000);
        game.WaitFor(() => game.IsOpen("OpenGiftBoxPopup"));
        Assert.True(GameHost.Owned(SoftCurrencyType.Carrot) > carrots);
        UIMainController.Instance.CloseAllWindowByEscape();
        game.WaitFor(() => Cup.Rank == 0);

        clock.Now += TimeSpan.FromDays(6);
        StorageController.Instance!.SaveAll();
        game.WaitFor(() => Cup.HasResult);
        carrots = GameHost.Owned(SoftCurrencyType.Carrot);
        // A letter may have come meanwhile, and lie over the icon.
        Cup.Enter();
        game.WaitFor(() => game.Find("Take") != null);
        game.Choose("Take").WaitFor(() => game.IsOpen("OpenGiftBoxPopup"));
        Assert.Equal(carrots + GiftPack.Of("StarTourReward_Purple").gifts.Find(gift => gift.Goods == Goods.Carrots)!.Count, GameHost.Owned(SoftCurrencyType.Carrot));
        Assert.False(Cup.HasResult || Cup.IsEnrolled);
        Assert.Empty(game.Errors);
    }
}
