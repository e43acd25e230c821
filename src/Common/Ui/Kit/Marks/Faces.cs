using System.Globalization;
using System.Text;
using System.Xml.Linq;

namespace Hopreel.Common.Ui.Kit.Marks;

/// <summary>
/// The players' pictures: animals in different colours and hats, put together from the parts in one file. A player who has not chosen a picture gets one that
/// is calculated from their tag. So everybody sees the same face for that player, also offline.
/// </summary>
public static class Faces
{
    /// <summary>
    /// How many faces can be calculated from a tag. These are the faces of the first build, so that nobody's face changes when a later build adds more.
    /// </summary>
    const int TagFaceCount = 64;

    static readonly PerRun<string[]> names = new(Make);

    static readonly string[] hats = ["bareheaded", "tophat", "bow", "partyhat", "cap", "crown", "woolhat", "boater"];

    /// <summary>
    /// Each animal with its possible sets of colours. A set has four colours: a light and a dark one for the fur, and a light and a dark one for the other
    /// parts.
    /// </summary>
    static readonly (string Name, string[] Coats)[] animals =
    [
        ("rabbit", ["ffffff d9d3f0 ffb3c4 f0758f", "d9b48a a8764a ffb3c4 f0758f", "c9d2e6 8f9cc0 ffb3c4 f0758f"]),
        ("bear", ["b8733c 7d421c f2cf9f d9a566", "f0b35a c97f22 fff0cf f2cf8f", "f7fbff cfdcf0 b9c9e6 94a8d0"]),
        ("fox", ["ff9d45 e0601a fffaf0 f5dfc4", "dfe6f5 a4b2d6 ffffff eef2ff", "a85a44 6e2f2a ffe9cf f0c79a"]),
        ("cat", ["a9b0c4 6f7790 5a6078 3f445c", "ffb45c e87d1e c9591a a63f10", "9c88c4 6a569c e0d4f8 c8b4ec"]),
        ("panda", ["ffffff dfe3f0 4a4458 2a2438", "ffffff e6dcd2 b0603a 7d3a1e", "fff3dc ead2a6 5d4a8c 3c2c68"]),
        ("lion", ["ffd968 f2a52c c9642a 8f3512", "ffe3a0 f0b860 7a4a3c 4c2620", "fff0d8 ecc99a d64a5a 9c2440"]),
        ("frog", ["a4dc5a 4f9a2a f4ffc4 d2ee90", "5fd8c0 1f9484 e0fff4 a8ecd8", "f5d850 d09a1c fffad0 f8e898"]),
        ("elephant", ["b3c3e0 7488b8 ffc0cf f090a8", "e0b8d4 b07aa6 ffd0dc f5a0b8", "c0c4c8 84888f f5c8b0 e09c80"]),
    ];

    static readonly string[] cloths = ["ff7a6b d21f3f", "7ef0e0 149a9e", "ffe27a e89a1c", "b98aff 6632cc", "9ade6a 3f9430"];
    static readonly string[] skies = ["b98aff 6632cc", "7ee0f0 1f86b8", "ffc46b f0781e", "ff9db8 d63a78", "a8e07a 3f9a4a", "7c8cf0 3540a8", "ffe48a e8a824"];

    /// <summary>
    /// The picture names of all faces. Add new faces only at the end, because a player's choice is saved as the position in this list, counted from 1.
    /// </summary>
    public static IReadOnlyList<string> All => names.Value;

    /// <param name="chosen">The number of the face that the player has chosen, as their game sent it; "" for none. If the number is invalid, or if only newer
    /// builds have that face, the tag decides.</param>
    public static string Of(string userTag, string chosen = "") =>
        All[
            int.TryParse(chosen, NumberStyles.None, CultureInfo.InvariantCulture, out int number) && number > 0 && number <= All.Count
                ? number - 1
                : userTag.Aggregate(0, static (mixed, letter) => (mixed * 17 + letter) % 8191) % TagFaceCount
        ];

    // Adds the faces to the game's art. Runs when the first face is needed.
    static string[] Make()
    {
        using var file = App.Content.Open("art/faces.svg");
        var parts = XDocument
            .Load(file)
            .Root!.Elements()
            .ToDictionary(static part => (string)part.Attribute("id")!, static part => part.ToString(SaveOptions.DisableFormatting));
        string[] made = [.. Enumerable.Range(1, animals.Length * hats.Length).Select(static number => $"faces/player-{number}")];
        App.Content.Add(made.Index().ToDictionary(static face => $"art/{face.Item}.svg", face => Encoding.UTF8.GetBytes(Draw(parts, face.Index))));
        return made;
    }

    // Returns a face as SVG text. Each number gives a different pair of animal and hat.
    static string Draw(Dictionary<string, string> parts, int number)
    {
        int hat = number / animals.Length;
        var (animal, coats) = animals[number % animals.Length];
        string look = ((number + hat) % 5) switch
        {
            _ when animal == "frog" => "frogeyes",
            0 => "glasses",
            2 => "wink",
            _ => "eyes",
        };
        string[] coat = coats[hat % coats.Length].Split(' ');
        string gradients = string.Concat(
            Gradient("fur", coat[..2]),
            Gradient("tuft", coat[2..]),
            Gradient("cloth", cloths[(number + hat) % cloths.Length].Split(' ')),
            Gradient("sky", skies[(number * 3 + hat) % skies.Length].Split(' ')),
            Gradient("hat", cloths[(number + hat + 2) % cloths.Length].Split(' '))
        );
        string worn = $"""<g transform="{HatPlace(animal, hats[hat])}">{parts[hats[hat]]}</g>""";
        string content = gradients + parts["defs"] + parts["frame"] + parts[animal] + worn + parts[look];
        return $"""<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 200 200">{content}</svg>""";
    }

    static string Gradient(string id, string[] colours)
    {
        string stops = $"""<stop stop-color="#{colours[0]}"/><stop offset="1" stop-color="#{colours[1]}"/>""";
        return $"""<linearGradient id="{id}" x2="0" y2="1">{stops}</linearGradient>""";
    }

    // Returns the position and size of a hat as an SVG transform. Hats other than the bow are smaller on animals whose ears need room. A frog wears its bow
    // between its eyes.
    static string HatPlace(string animal, string hat) =>
        (animal, hat) switch
        {
            ("frog", "bow") => "translate(-30 -18)",
            (_, "bow") => "",
            ("bear" or "fox" or "cat" or "panda", _) => "translate(24 14) scale(.76)",
            _ => "",
        };
}
