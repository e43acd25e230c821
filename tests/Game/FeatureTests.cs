using System.Reflection;
using System.Runtime.CompilerServices;
using System.Text.RegularExpressions;
using Hopreel.Game;

namespace Hopreel.Tests.Game;

/// <summary>Which features know each other, as docs/architecture.md says.</summary>
public sealed partial class FeatureTests
{
    /// <summary>Each knows those before it. All others know these, and nobody knows them.</summary>
    static readonly string[] known = ["Analytics", "Net", "Ads", "Guests", "Shop", "Social", "Slot"];

    /// <summary>What features bring that may go. Their own tests miss it.</summary>
    static readonly string[] broughtByOthers =
    [
        "GameController.HasHigherHeartLimit",
        "GameController.GiveSeasonPass",
        "UIAskAdsPopup.OtherCarrotSource",
        "UIAskAdsPopup.NextGiftRow",
        "UIUserProfilePopup.Ribbons",
        "UIGameWindow.MapTabContent",
        "UISettingsWindow.CreateToolsButton",
    ];

    static string Root { get; } = Path.GetFullPath("../..", Path.GetDirectoryName(Here())!);

    [Fact]
    public void A_feature_knows_only_those_that_it_stands_on() => Assert.Empty(FindUses("src/Game", (by, used) => used >= by));

    [Theory]
    [InlineData("tests")]
    [InlineData("bench")]
    [InlineData("tools")]
    [InlineData("src/Desktop")]
    public void Nobody_else_knows_a_feature_that_may_go(string folder) => Assert.Empty(FindUses(folder, (_, used) => used == known.Length));

    static int Place(string feature) => Array.IndexOf(known, feature) is >= 0 and var place ? place : known.Length;

    /// <summary>Which files use a feature that they may not, by the places of both.</summary>
    static IEnumerable<string> FindUses(string folder, Func<int, int, bool> isWrong)
    {
        foreach (string file in Directory.GetFiles(Path.Combine(Root, folder), "*.cs", SearchOption.AllDirectories))
        {
            string[] path = Path.GetRelativePath(Root, file).Split(Path.DirectorySeparatorChar);
            if (path.Contains("obj") || path is [.., "HopreelGame.cs"])
                continue;
            string by = path is [_, "Game", var home, _, ..] ? home : "";
            foreach (Match name in Names().Matches(File.ReadAllText(file)))
                if (name.Groups["feature"].Value is var used && used != by && isWrong(Place(by), Place(used)) && IsFeature(used, name.Groups["next"].Value))
                    yield return $"{string.Join('/', path)} knows {name}";
        }
    }

    /// <summary>What is written like a feature may also be something else, such as a member of that name. A folder is a namespace, and a file a type.</summary>
    /// <param name="next">What follows it, such as a type; "" where it can be nothing else.</param>
    static bool IsFeature(string name, string next) =>
        Path.Combine(Root, "src/Game", name) is var folder
        && Directory.Exists(folder)
        && (Directory.Exists(Path.Combine(folder, next)) || File.Exists(Path.Combine(folder, $"{next}.cs")));

    /// <summary>Without it the game plays on, and nobody would notice.</summary>
    [Fact]
    public void What_is_needed_of_other_features_is_brought()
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
            brought;
        using (new Host())
            without = Values();
        using (GameHost.StartOnMap())
            brought = Values();
        Assert.NotEmpty(needed);
        Assert.Empty(
            needed.Where((_, i) => Equals(without[i], brought[i])).Select(field => $"{field.DeclaringType!.Name}.{field.Name}").Except(broughtByOthers)
        );
    }

    static string Here([CallerFilePath] string file = "") => file;

    // With its full name, as behind "using", or with as much of it as is needed there.
    [GeneratedRegex(@"\bHopreel\.(?:Tests\.)?Game\.(?<feature>\w+)|(?<![\w.])(?:Game\.)?(?<feature>[A-Z]\w+)\.(?<next>[A-Z]\w+)")]
    private static partial Regex Names();
}
