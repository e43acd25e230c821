/*
 * Compares the sky behind the slot machine before and after travelling, by a single pixel of a
 * screenshot. The first colour is taken before any journey and must return with Fair.Dusk.
 */
using Hopreel.Common.Ui.Map.Travel;
using SkiaSharp;

namespace Hopreel.Tests.Game.Ui.Map;

public class FairBackdropTests
{
    [Fact]
    public void The_slot_machine_stands_in_front_of_the_fair_where_the_player_is()
    {
        using var game = GameHost.StartOnMap();
        StorageController.Part<TravelData>().opened = 2;
        var dusk = SkyAtMachine();
        Travel("Fair.Sea");
        Assert.NotEqual(dusk, SkyAtMachine());
        Travel("Fair.Dusk");
        Assert.Equal(dusk, SkyAtMachine());
        Assert.Empty(game.Errors);

        void Travel(string fair)
        {
            AreaController.Travel(AreaSettings.Current[fair]);
            game.Step(3);
        }

        // Goes back to the map after the picture, so that the next journey or call starts there.
        // The pixel is the upper right corner.
        SKColor SkyAtMachine()
        {
            game.Choose("Booth");
            using var picture = SKBitmap.FromImage(game.TakeScreenshot());
            game.Choose("Back");
            return picture.GetPixel(picture.Width - 1, 0);
        }
    }
}
