using Hopreel.Game.Seasonal.TimedEvents;

namespace Hopreel.Tests.Game.Seasonal;

public sealed class SpecialEventTests : FolderTest
{
    const string Icon = "Offer.Evening";

    static SpecialEventItem Event => SpecialEventSettings.Current.items[0];

    // A run begins on Wednesday, 15 May 2030, at noon.
    GameHost Start(double day, string start = "2030-05-15", string end = "2030-05-18") => GameHost.StartOnMap(
        folder, settings => settings with { Start = settings.Start.AddDays(day) }, () => SpecialEventSettings.Current.items = FieldJson.Read<List<SpecialEventItem>>($$"""
            [{
              "id": "evening", "start": "{{start}}", "end": "{{end}}", "look": { "titleTextKey": "{{Icon}}" },
              "parts": [{ "is": "levels", "level": 3 }, { "is": "currency", "currencyType": 3 }, { "is": "rewards", "rewards": [
                { "level": 1, "pack": { "gifts": [{ "id": "EventCup", "amount": 5 }] } }, { "level": 2, "pack": { "gifts": [{ "id": "EventCup", "amount": 20 }] } },
                { "level": 3, "pack": { "gifts": [{ "id": "EventCup", "amount": 100 }] } }] }]
            }]
            """));

    // A spin that brings a level is saved with it.
    static void ReachLevels(int count)
    {
        for (int i = 0; i < count; i++) GameHost.Game.InvokeLevelReached(2 + i);
        StorageController.Instance!.SaveAll();
    }

    [Fact]
    public void An_event_runs_when_the_settings_say_and_gives_what_was_reached_once_also_after_its_end()
    {
        using (var before = Start(-1))
        {
            Assert.Null(before.Find(Icon));
            ReachLevels(1);
        }
        using (var game = Start(0))
        {
            game.Choose(Icon).Step(2);
            Assert.Equal("0 / 3", game.Find("SpecialEventPopup")!.GetBelow<KitBar>()!.Words.Text);
            game.Press(Key.Escape).Step(1);
            ReachLevels(2);
            game.Choose(Icon).Step(1);
            // The first box; the second follows when he has looked.
            Assert.Equal(5, GameHost.Owned(SoftCurrencyType.EventCup));
            game.Press(Key.Escape).Step(1);
            Assert.Equal(25, GameHost.Owned(SoftCurrencyType.EventCup));
            game.Press(Key.Escape).Step(1).Press(Key.Escape).Step(1);
            ReachLevels(1);
        }
        using (var game = Start(2.6))
        {
            // Too late for more, but what waits is his.
            ReachLevels(5);
            game.Choose(Icon).Step(1).Press(Key.Escape).Step(1).Press(Key.Escape).Step(3);
            Assert.Equal((125, null), (GameHost.Game.GetCurrency(SoftCurrencyType.EventCup), game.Find(Icon)));
            Assert.Empty(game.Errors);
        }
        // The same event comes again, and begins anew.
        using (var again = Start(30, "2030-06-14", "2030-06-16"))
        {
            Assert.NotNull(again.Find(Icon));
            Assert.Equal((0, null), (SpecialEventsController.RunOf(Event)!.progress, SpecialEventsController.GiftOf(Event)));
        }
    }
}
