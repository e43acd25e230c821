/*
 * Runs 500 random actions against the weekly treasure hunt for each of three seeds, then compares
 * the player's purse with a tally. DoSomething picks an action and lets some time pass, while Note
 * copies the hunt's position into places, after the action and after each time step. The test
 * method turns these positions into counts of free and bought treasures. IsFree ties it together:
 * the settings, the shop offers and the final count must agree on which places are bought.
 */
using Hopreel.Common.Gifts;
using Hopreel.Game.Seasonal.Treasure;
using Hopreel.Game.Shop.Offers;
using Hopreel.Game.Shop.Store;

namespace Hopreel.Tests.Game.Seasonal;

/// <summary>
/// Simulates a player who taps twice at once, minimises the game at any moment and turns the clock, and whose game crashes.
/// Each free treasure brings a troy here, and each bought one a rudder. In the end the player must have exactly one for each treasure taken or bought.
/// </summary>
public sealed class TreasureAttackTests : RandomPlayerTest
{
    const int Steps = 24,
        Rounds = 500;

    /// <summary>How many treasures the player has got past, by week.</summary>
    readonly Dictionary<int, int> places = [];

    static EndlessTreasureController Hunt => EndlessTreasureController.Instance;

    static EndlessTreasureData Save => StorageController.Part<EndlessTreasureData>();

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void Random_taps_crashes_and_restarts_never_lose_or_repeat_a_treasure(int seed)
    {
        Begin(seed);
        for (int i = 0; i < Rounds; i++)
            DoSomething();

        // The first restart and the three seconds let a purchase that was paid before a crash
        // still arrive. The second restart makes the sums below come from what was saved.
        Restart();
        host.Step(3);
        Restart();
        // A week that stopped at place 4 gives 0, 1, 2 and 3, which are three free treasures and
        // one bought.
        var passed = places.Values.SelectMany(place => Enumerable.Range(0, place)).ToLookup(IsFree);
        int free = passed[true].Count(),
            bought = StorageController.Part<IAPData>().transactions.Count,
            troys = GameHost.Game.GetCurrency(SoftCurrencyType.Troys),
            rudders = GameHost.Game.GetCurrency(SoftCurrencyType.Rudders);
        Assert.True((free, bought) == (troys, rudders), $"{troys} troys instead of {free}, {rudders} rudders instead of {bought}\n{story}");
        // The lower limit fails a run that hardly bought anything. There may be more payments than
        // bought places passed, because a payment made after its week has ended counts for the new
        // week, at a place not reached yet.
        Assert.InRange(passed[false].Count(), 3, bought);
        Assert.Empty(host.Errors);
    }

    /// <summary>
    /// Places 2, 5, 8 and so on are bought. This also holds past the last step, because the final
    /// three steps repeat and Steps is a multiple of three: place 26 uses step 23.
    /// </summary>
    static bool IsFree(int place) => place % 3 != 2;

    protected override void Start()
    {
        StartOnMap(() => EndlessTreasurePresetSettings.Current.steps = [.. Enumerable.Range(0, Steps).Select(CreateStep)]);
        StorageController.Progress.HighestLevel = 15;
        var offers = Enumerable.Range(0, Steps).Where(place => !IsFree(place)).Select(CreateOffer);
        SpecialOffersController.Instance.Add(FieldJson.Read<OfferList>($$"""{ "list": [{{string.Join(',', offers)}}] }"""));
        IapController.Instance.TryInitializePaymentSystem();
    }

    static EndlessTreasurePresetSettings.Step CreateStep(int place)
    {
        // The productID must equal the key that CreateOffer writes for the same place, or the hunt
        // finds no offer to sell.
        if (!IsFree(place))
            return new() { productID = $"treasure {place}" };
        return new()
        {
            reward = new() { box = place % 2 == 0 ? "" : "chest_0", gifts = [new(Goods.Of(SoftCurrencyType.Troys), 1)] },
        };
    }

    static string CreateOffer(int place) =>
        $$"""
            {
                "id": "{{place}}", "type": "$", "location": "EndlessTreasure", "rewards": [{ "id": "Rudders", "amount": 1 }],
                "productKey": { "key": "treasure {{place}}", "android": "store.{{place}}", "$android": "1" }
            }
            """;

    void DoSomething()
    {
        switch (random.Next(22))
        {
            case < 13:
                TakeOrBuy();
                break;
            case < 15:
                story.Tell("back key");
                host.Press(Key.Escape);
                break;
            case 15:
                story.Tell("leave");
                host.Minimise().Restore();
                break;
            // If the guard fails, 16 goes on to the default case and opens the hunt.
            case 16 when random.Next(3) == 0:
                Sleep(TimeSpan.FromDays(random.Next(9)));
                break;
            case 17:
                Kill();
                break;
            case 18:
                Restart();
                break;
            case 19:
                TurnClock();
                break;
            default:
                story.Tell("open");
                UIMainController.Open<UIEndlessTreasurePopup>();
                break;
        }
        Note();
        // Two waits in three are shorter than 0.2 seconds, so the next action often comes in the
        // middle of an animation or a payment.
        for (float left = random.Next(3) == 0 ? random.Next(300) / 100f : random.Next(20) / 100f; left > 0; left -= .1f)
        {
            host.Step(.1f);
            Note();
        }
    }

    /// <summary>
    /// Overwrites the week's earlier value, so a place that a crash took back is not counted.
    /// </summary>
    void Note() => places[Save.CurrentEndlessTreasureEndingTime] = Hunt.NextIndex;

    // Taps twice at once.
    void TakeOrBuy()
    {
        // The payment window comes first, because it lies over the hunt while the Take button may
        // still be found.
        if ((host.Find("Store.Buy") ?? host.Find("Treasure.Take")) is not { } button)
            return;
        story.Tell($"{button.Name} {Hunt.NextIndex}");
        var place = Host.Middle(button);
        host.Down(place).Up(place).Down(place).Up(place).Step();
    }

    void TurnClock()
    {
        // Forwards or back by less than a day, so that no week ends twice.
        var turn = TimeSpan.FromHours(random.Next(-10, 11));
        story.Tell($"clock by {turn}");
        passed += turn;
        Restart();
    }
}
