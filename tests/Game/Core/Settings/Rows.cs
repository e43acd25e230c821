using Hopreel.Common.Gifts;
using Hopreel.Game.Shop.Store;

namespace Hopreel.Tests.Game.Core.Settings;

/// <summary>
/// Checks that names in the settings refer to things that exist, such as gift packs or products. The game ignores unknown names, so
/// a misspelt name would go unnoticed. Settings of a removable feature are checked by the tests of that feature.
/// </summary>
static class Rows
{
    /// <summary>Fails with a list of the unknown names. An empty name stands for nothing and is allowed.</summary>
    public static void AssertNamesExist(string file, IEnumerable<string> names, Func<string, bool> isKnown) =>
        Assert.Equal("", string.Join('\n', names.Where(name => name != "" && !isKnown(name)).Select(name => $"{file}.json: unknown name \"{name}\"")));

    public static bool IsPack(string name) => GiftPack.Find(name) is { gifts.Count: > 0 };

    public static bool IsSold(string key) => IapController.Instance.ProductsStorage.GetItemByProductKey(key) != null;
}
