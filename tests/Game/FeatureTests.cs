using System.Reflection;
using System.Runtime.CompilerServices;
using System.Text.RegularExpressions;
using Hopreel.Game;

namespace Hopreel.Tests.Game;

/// <summary>Which features know each other, as docs/house.md says.</summary>
public sealed partial class FeatureTests
{
    /// <summary>Each knows those before it. All others know these, and nobody knows them.</summary>
    static readonly string[] known = ["Analytics", "Net", "Ads", "Guests", "Shop", "Social", "Slot"];

    /// <summary>What features bring that may go. Their own tests miss it.</summary>
    static readonly string[] broughtByOthers = ["GameController.HasMoreHearts", "GameController.TakeSeasonPass", "UIAskAdsPopup.Elsewhere", "UIAskAdsPopup.ComesByItself", "UIUserProfilePopup.Ribbons"];

    [Fact]
    public void A_feature_knows_only_those_that_it_stands_on() => Assert.Empty(FindUses("src/Game", (by, used) => used >= by));

    [Fact]
    public void No_test_of_others_knows_a_feature_that_may_go() => Assert.Empty(FindUses("tests/Game", (_, used) => used == known.Length));

    static int Place(string room) => Array.IndexOf(known, room) is >= 0 and var place ? place : known.Length;

    /// <summary>Which files use a feature that they may not, by the places of both.</summary>
    static IEnumerable<string> FindUses(string folder, Func<int, int, bool> isWrong)
    {
        string root = Path.GetFullPath($"../../{folder}", Path.GetDirectoryName(Here())!);
        foreach (string file in Directory.GetFiles(root, "*.cs", SearchOption.AllDirectories))
        {
            string[] path = Path.GetRelativePath(root, file).Split(Path.DirectorySeparatorChar);
            if (path is [_] or ["bin" or "obj", ..]) continue;
            foreach (Match used in Usings().Matches(File.ReadAllText(file)))
                if (used.Groups[1].Value is var room && room != path[0] && isWrong(Place(path[0]), Place(room))) yield return $"{string.Join('/', path)} knows {room}";
        }
    }

    /// <summary>Without it the game plays on, and nobody would notice.</summary>
    [Fact]
    public void What_is_needed_of_other_features_is_brought()
    {
        FieldInfo[] needed =
        [
            .. ((Type[])[typeof(Feature), typeof(HopreelGame)]).SelectMany(type => type.Assembly.GetTypes()).Where(type => !type.ContainsGenericParameters)
                .SelectMany(type => type.GetFields(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic))
                .Where(field => field.FieldType is { IsGenericType: true } type && type.GetGenericTypeDefinition() == typeof(Brought<>)),
        ];
        object?[] Values() => Array.ConvertAll(needed, field => field.FieldType.GetProperty("Value")!.GetValue(field.GetValue(null)));
        object?[] without, brought;
        using (new Host()) without = Values();
        using (GameHost.StartOnMap()) brought = Values();
        Assert.NotEmpty(needed);
        Assert.Empty(needed.Where((_, i) => Equals(without[i], brought[i])).Select(field => $"{field.DeclaringType!.Name}.{field.Name}").Except(broughtByOthers));
    }

    static string Here([CallerFilePath] string file = "") => file;

    [GeneratedRegex(@"^using (?:static )?Hopreel\.(?:Tests\.)?Game\.(?!(?:Core|Ui|Gifts)\b)(\w+)", RegexOptions.Multiline)]
    private static partial Regex Usings();
}
