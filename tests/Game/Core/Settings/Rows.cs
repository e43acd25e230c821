using Hopreel.Common.Gifts;
using Hopreel.Game.Shop.Store;

namespace Hopreel.Tests.Game.Core.Settings;

/// <summary>
/// What rows of the settings name of others. Whoever reads them does not know the feature that has the thing, and passes over a name
/// that nobody has. Rows of a feature that may go are looked at by its own tests.
/// </summary>
static class Rows
{
    /// <summary>A row that names nothing does without.</summary>
    public static void AssertKnown(string file, IEnumerable<string> names, Func<string, bool> isKnown) =>
        Assert.Equal("", string.Join('\n', names.Where(name => name != "" && !isKnown(name)).Select(name => $"{file}.json: nobody knows \"{name}\"")));

    public static bool IsPack(string name) => GiftPack.Find(name) is { gifts.Count: > 0 };

    public static bool IsSold(string key) => IapController.Instance!.ProductsStorage.GetItemByProductKey(key) != null;
}
