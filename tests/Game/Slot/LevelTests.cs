using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Slot.Statistics;

namespace Hopreel.Tests.Game.Slot;

public sealed class LevelTests : FolderTest
{
    [Theory]
    [InlineData(9, 2)]
    [InlineData(45, 5)]
    [InlineData(3700, 30)]
    public void Levels_come_quickly_at_first_and_slower_later(int spins, int level)
    {
        using var game = GameHost.StartOnMap(folder);
        var player = new SlotLevel();
        for (int i = 0; i < spins; i++) player.AddLevelProgress(hasWon: i % 4 != 3);
        Assert.Equal(level, player.Level);
        Assert.InRange(player.Progress, 0, 1);
        foreach (var reward in player.Rewards) reward.LandAll();
        Assert.Equal(1000 + 500 * (level - 1), GameHost.Game.GetCoins());
    }

    [Fact]
    public void A_save_from_before_there_were_levels_begins_at_the_one_that_its_spins_have_earned()
    {
        using (GameHost.StartOnMap(folder))
        {
            StorageController.Progress.Spin = 100;
            StorageController.Part<SlotsDataLT>().levelPoints = -1;
        }
        using (GameHost.StartOnMap(folder)) Assert.Equal((7, 7, 1000), (StorageController.Progress.Match3Level, GameHost.Game.GetMaxMatch3Level(), GameHost.Game.GetCoins()));
    }
}
