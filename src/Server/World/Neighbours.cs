/*
 * Turns lists of names into neighbours whose tag is the name in capitals. The residents are built
 * once, from the clans' members and the loners; settlers are worked out anew on each call, the
 * same ones for the same country, and Newcomers hands them to Chronicle when the first of them has
 * no row yet. Neighbour draws habits, visits and points from the tag, so a changed name makes
 * another person. Static fields are filled in the order in which they stand: Residents must stay
 * below Clans and loners, or it would read null.
 */
namespace Hopreel.Server.World;

/// <summary>
/// Those who play already when the first player arrives: thirty in each of ten countries, and in any other as soon as somebody comes from
/// there. Add more here: the next hour brings them in.
/// </summary>
static class Neighbours
{
    /// <summary>
    /// Counts settlers only; how many residents a country has depends on its names below. It must
    /// not exceed the sixty nicks: thirty in a row, wrapping at the end, are all different, but a
    /// sixty-first would repeat a tag. Country number 50 would take nicks 50 to 59, then 0 to 19,
    /// beginning with TUMBLE50.
    /// </summary>
    const int InACountry = 30;

    /// <summary>
    /// Members become residents of their clan's country, so they are not named again among the
    /// loners: the eight here and the twenty-two there make Ireland's thirty. A name may occur only
    /// once in all these lists, as Rivals keys the residents by tag and a second one would throw.
    /// </summary>
    public static readonly Clan[] Clans =
    [
        new("CLOVER", "Lucky Clovers", "Four leaves each. Everybody is welcome.", "1_2_3", 0, Countries.Ireland,
            "Maple Fergus Hazel Oona Barley Pip Wren Teasel"),
        new("HATTER", "Hats Off", "We raid politely.", "2_1_5", 5, Countries.Britain,
            "Beatrix Mortimer Olive Rupert Dotty Alfie Winnie"),
        new("CANDY", "Sticky Fingers", "Mallets up, sweets down!", "1_3_2", 10, Countries.Spain,
            "Marisol Paco Lola Nacho Estrella Chispa"),
        new("BURROW", "Down Under Burrow", "Awake while you sleep.", "2_2_6", 0, Countries.Australia,
            "Matilda Bluey Sheila Banjo Jacko Tilly Digger"),
    ];

    /// <summary>
    /// A key here also keeps settlers out of that country. A clan in a country without an entry
    /// would not do so: its members would get thirty settlers beside them.
    /// </summary>
    static readonly Dictionary<int, string> loners = new()
    {
        [Countries.UnitedStates] = """
            Ava Mason Harper Wyatt Savannah Cody Brooklyn Dakota Peyton Hank Sierra Travis Kelsey Buck Daisy Austin Jolene Rusty
            Madison Clint Skyler Peaches Dallas Mabel Chase Ginger Wade Trixie Boone Callie
            """,
        [Countries.Germany] = """
            Greta Emil Lotte Anton Frieda Karl Mina Jonas Heidi Moritz Klara Ole Paulina Fritz Ida Bruno Liesel Hannes Romy Gustav
            Marlene Theo Wilma Lukas Anneke Konrad Tilda Jakob Hedwig Benno
            """,
        [Countries.France] = """
            Chloe Hugo Manon Jules Margot Gaston Elodie Remi Colette Lucien Amelie Baptiste Odette Theodore Capucine Pascal Noemie
            Marcel Sidonie Etienne Lisette Armand Solene Didier Fleur Olivier Ninon Gilles Coralie Thibault
            """,
        [Countries.Mexico] = """
            Lupita Chuy Ximena Pancho Itzel Memo Paloma Beto Citlali Rodrigo Frida Tono Yareli Emiliano Marisa Chava Dulce Ramiro
            Nayeli Quique Perla Hector Xochitl Gael Rocio Temo Azucena Lalo Valeria Nando
            """,
        [Countries.Brazil] = """
            Bia Thiago Iara Caio Juju Rafa Luana Zeca Taina Bento Dandara Murilo Jaci Davi Flavia Tonico Isadora Cauan Yasmin Duda
            Leandro Marina Guga Rosinha Joca Beatriz Otavio Cida Renato Mel
            """,
        [Countries.Italy] = """
            Giulia Enzo Chiara Matteo Fiamma Pietro Ginevra Nino Bianca Luca Serafina Dante Viola Ettore Allegra Tommaso Carlotta
            Gino Ludovica Sandro Mirella Fabio Zita Renzo Donatella Elio Ornella Vito Stella Arturo
            """,
        [Countries.Britain] = """
            Juniper Otto Freya Basil Saffron Kasper Luna Moss Biscuit Dandelion Poppy Archie Imogen Barnaby Flossie Monty Primrose
            Angus Nell Clementine Percy Bronwyn Gwen
            """,
        [Countries.Spain] = """
            Carmen Iker Triana Pepe Macarena Jordi Nerea Curro Rosalia Xavi Pilar Tito Candela Unai Maite Rafael Soledad Aitor
            Montse Kiko Alba Gonzalo Ines Sancho
            """,
        [Countries.Ireland] = """
            Saoirse Cormac Niamh Declan Aoife Ronan Sorcha Finn Maeve Eamon Orla Cillian Brigid Lorcan Ciara Padraig Deirdre Seamus
            Roisin Tiernan Fiadh Donal
            """,
        [Countries.Australia] = """
            Kylie Davo Coral Shazza Jarrah Bindi Macca Wattle Koa Shelly Robbo Marlee Dusty Kirra Gus Opal Nate Willow Bazza Indi
            Sunny Lachie Zara
            """,
    };

    /// <summary>What those of all other countries are called.</summary>
    static readonly string[] nicks = NamesIn("""
        Acorn Bramble Button Caramel Clover Comet Cookie Domino Echo Falcon Firefly Gadget Honeybee Jigsaw Jellybean Kiwi Lantern
        Lollipop Marble Marmalade Meadow Mocha Nutmeg Otter Panda Pebble Pepper Pickle Pixel Plum Pogo Popcorn Puffin Pumpkin Quill
        Raccoon Ripple Rocket Sesame Shadow Skipper Snowdrop Sparrow Sprout Starling Sunbeam Taffy Thimble Tiger Truffle Tumble
        Turnip Velvet Waffle Whisper Wizard Yoyo Zebra Zephyr Ziggy
        """);

    /// <summary>Those who are there from the beginning.</summary>
    public static readonly Neighbour[] Residents =
    [
        .. Clans.SelectMany(clan => NamesIn(clan.Members).Select(name => new Neighbour(name.ToUpperInvariant(), name, clan.Country, clan.Tag))),
        .. loners.SelectMany(home => NamesIn(home.Value).Select(name => new Neighbour(name.ToUpperInvariant(), name, home.Key))),
    ];

    /// <summary>Those who come to a country in which nobody lives from the beginning.</summary>
    public static Neighbour[] SettlersIn(int country) => loners.ContainsKey(country)
        ? []
        : [.. Enumerable.Range(country, InACountry).Select(i => nicks[i % nicks.Length])
            .Select(nick => new Neighbour($"{nick.ToUpperInvariant()}{country}", nick, country))];

    /// <summary>
    /// A null separator splits at any white space, line breaks included, and the cast picks the
    /// overload. Empty entries are dropped, so indentation and wrapping do not matter, but no name
    /// can contain a space.
    /// </summary>
    static string[] NamesIn(string text) => text.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);

    /// <summary>
    /// Members holds names parted by white space, and their order matters: the first is the
    /// founder.
    /// </summary>
    public sealed record Clan(string Tag, string Name, string Description, string Badge, int RequiredLevel, int Country, string Members)
    {
        /// <summary>
        /// Capitalised as in Residents, so that it equals that member's tag: BEATRIX for HATTER.
        /// Without any member this throws.
        /// </summary>
        public string Founder => NamesIn(Members)[0].ToUpperInvariant();
    }
}
