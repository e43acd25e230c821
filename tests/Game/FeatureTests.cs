using System.Reflection;
using System.Runtime.CompilerServices;
using System.Text.RegularExpressions;
using Hopreel.Game;

namespace Hopreel.Tests.Game;

/// <summary>Checks the rules for features in docs/architecture.md.</summary>
public sealed partial class FeatureTests
{
    /// <summary>
    /// The features that others may use; each of these may use only those before it. All remaining features are removable: nothing else may use them.
    /// </summary>
    static readonly string[] shared = ["Analytics", "Net", "Ads", "Guests", "Shop", "Social", "Slot"];

    /// <summary>
    /// Values that removable features supply. They are not required here, so that this test passes without these features. The features' own tests fail
    /// if they are missing.
    /// </summary>
    static readonly string[] suppliedByRemovable =
    [
        "GameController.HasHigherHeartLimit",
        "GameController.GiveSeasonPass",
        "UIAskAdsPopup.OtherCarrotSource",
        "UIAskAdsPopup.CreateNextGiftRow",
        "UIUserProfilePopup.Ribbons",
        "UIGameWindow.MapTabContent",
        "UISettingsWindow.CreateToolsButton",
    ];

    static string Root { get; } = Path.GetFullPath("../..", Path.GetDirectoryName(Here())!);

    [Fact]
    public void A_feature_uses_only_those_that_it_may_use() => Assert.Empty(FindUses("src/Game", (by, used) => used >= by));

    [Theory]
    [InlineData("tests")]
    [InlineData("bench")]
    [InlineData("tools")]
    [InlineData("src/Desktop")]
    public void Only_its_own_tests_and_tools_use_a_removable_feature(string folder) => Assert.Empty(FindUses(folder, (_, used) => used == shared.Length));

    static int IndexOf(string feature) => Array.IndexOf(shared, feature) is >= 0 and var index ? index : shared.Length;

    /// <summary>Lists all forbidden uses of a feature by the files in a folder.</summary>
    /// <param name="isWrong">
    /// Whether one feature must not use the other. Receives the index of each in <see cref="shared"/>: first that of the using one, then that of the used
    /// one. Removable features, and code that is in no feature, have the length of the list.
    /// </param>
    static IEnumerable<string> FindUses(string folder, Func<int, int, bool> isWrong)
    {
        foreach (string file in Directory.GetFiles(Path.Combine(Root, folder), "*.cs", SearchOption.AllDirectories))
        {
            string[] path = Path.GetRelativePath(Root, file).Split(Path.DirectorySeparatorChar);
            if (path.Contains("obj") || path is [.., "HopreelGame.cs"])
                continue;
            string by = path is [_, "Game", var home, _, ..] ? home : "";
            foreach (Match name in Names().Matches(File.ReadAllText(file)))
                if (name.Groups["feature"].Value is var used && used != by && isWrong(IndexOf(by), IndexOf(used)) && IsFeature(used, name.Groups["next"].Value))
                    yield return $"{string.Join('/', path)} uses {name}";
        }
    }

    /// <summary>
    /// Whether a name in the code means a feature. It can also be something else, such as a property with the same name. It means the feature if the next
    /// name is one of the feature's namespaces (folders) or types (files).
    /// </summary>
    /// <param name="next">The name after it, such as a type. Empty if the first name can only be a feature.</param>
    static bool IsFeature(string name, string next) =>
        Path.Combine(Root, "src/Game", name) is var folder
        && Directory.Exists(folder)
        && (Directory.Exists(Path.Combine(folder, next)) || File.Exists(Path.Combine(folder, $"{next}.cs")));

    /// <summary>A missing value would not cause an error: the game would silently use the default.</summary>
    [Fact]
    public void Every_value_needed_from_other_features_is_supplied()
    {
        FieldInfo[] needed =
        [
            .. ((Type[])[typeof(Feature), typeof(HopreelGame)])
                .SelectMany(type => type.Assembly.GetTypes())
                .Where(type => !type.ContainsGenericParameters)
                .SelectMany(type => type.GetFields(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic))
                .Where(field => field.FieldType is { IsGenericType: true } type && type.GetGenericTypeDefinition() == typeof(Supplied<>)),
        ];
        object?[] Values() => Array.ConvertAll(needed, field => field.FieldType.GetProperty("Value")!.GetValue(field.GetValue(null)));
        object?[] without,
            supplied;
        using (new Host())
            without = Values();
        using (GameHost.StartOnMap())
            supplied = Values();
        Assert.NotEmpty(needed);
        Assert.Empty(
            needed.Where((_, i) => Equals(without[i], supplied[i])).Select(field => $"{field.DeclaringType!.Name}.{field.Name}").Except(suppliedByRemovable)
        );
    }

    static string Here([CallerFilePath] string file = "") => file;

    // Finds features by their full name, as in a "using" directive, and by the part of it that is enough within the game's own namespaces.
    [GeneratedRegex(@"\bHopreel\.(?:Tests\.)?Game\.(?<feature>\w+)|(?<![\w.])(?:Game\.)?(?<feature>[A-Z]\w+)\.(?<next>[A-Z]\w+)")]
    private static partial Regex Names();
}
