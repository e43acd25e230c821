/*
 * Turns fixed lists of names and clans into the records from which SimulatedWorld and Newcomers
 * fill the database; nothing is stored here. SimulatedWorld.AdvanceTo joins Initial with the
 * result of AddedFor for each country found among the players, saves them all, and only then
 * creates the missing clans with MembersOf, because the members' rows must exist before a clan can
 * be set in them. Newcomers calls AddedFor between those runs. Tags and clan places are computed
 * anew each time from the names, the country numbers and the order of the lists, so a change to
 * these can give stored neighbours a second identity.
 */
using Hopreel.Server.Social;
using static Hopreel.Server.Social.ClanStatus;

namespace Hopreel.Server.Simulation;

/// <summary>
/// The neighbours (simulated players) and their clans. Ten countries have thirty neighbours or more from the start. Any other country gets thirty as
/// soon as the first player from there arrives. More can be added here: the server creates them at its next start.
/// </summary>
static class Neighbours
{
    /// <summary>
    /// Counts only for AddedFor; the countries in namesByCountry have as many neighbours as names.
    /// AddedFor takes this many consecutive entries of otherNames, beginning at the country's
    /// number and wrapping around at the end: with 60 names, number 50 gives entries 50 to 59 and
    /// then 0 to 19. Must not exceed the length of otherNames, or a name would come twice and two
    /// neighbours would share a tag.
    /// </summary>
    const int NeighboursPerCountry = 30;

    /// <summary>
    /// The clans of the neighbours. The neighbours of a country fill the country's clans in this order. Neighbours who are left over have no clan.
    /// </summary>
    public static readonly Clan[] Clans =
    [
        new("CLOVER", "Lucky Clovers", "Four leaves each. Everybody is welcome.", "1_5_8", 0, Open, Countries.Ireland, 8),
        new("HATTER", "Hats Off", "We raid politely.", "2_2_14", 5, Open, Countries.Britain, 7),
        new("CANDY", "Sticky Fingers", "Mallets up, sweets down!", "0_4_13", 10, Open, Countries.Spain, 6),
        new("BURROW", "Down Under Burrow", "Awake while you sleep.", "2_1_2", 0, Open, Countries.Australia, 7),
        new("BIGTOP", "The Big Top", "Fifty seats, fifty friends. Look out for an empty one!", "0_8_5", 0, Open, Countries.UnitedStates, 50),
        new("PORCH", "Front Porch", "Lemonade, crickets, one more spin.", "1_1_12", 0, Open, Countries.UnitedStates, 9),
        new("JACKPT", "Quiet Millionaires", "You did not hear it from us.", "2_2_20", 25, InviteOnly, Countries.UnitedStates, 4),
        new("ZUCKER", "Zuckerwatte", "Klebrig, aber herzlich. Neue sind willkommen!", "0_5_13", 0, Open, Countries.Germany, 16),
        new("NACHTS", "Nachtschwärmer", "Ab 22 Uhr wird es gemütlich.", "2_4_9", 15, Open, Countries.Germany, 6),
        new("SKAT", "Drei Buben", "Zu dritt reicht uns.", "1_6_3", 0, Closed, Countries.Germany, 3),
        new("MANEGE", "Le Petit Manège", "On tourne, on tourne, et on gagne.", "0_4_24", 0, Open, Countries.France, 12),
        new("CAROTT", "Les Carottes Folles", "Plus d'une par jour, sur ordonnance.", "1_3_1", 12, Open, Countries.France, 8),
        new("MINUIT", "Minuit Passé", "Chut.", "2_3_9", 20, InviteOnly, Countries.France, 4),
        new("FERIA", "La Feria", "Música, algodón de azúcar y mucha suerte.", "0_7_22", 0, Open, Countries.Mexico, 14),
        new("CHISPA", "Los Chispas", "Aquí nadie gira solo.", "1_3_6", 0, Open, Countries.Mexico, 7),
        new("ABUELA", "Club de la Abuela", "Solo familia. Ella manda.", "2_5_7", 0, Closed, Countries.Mexico, 3),
        new("SAMBA", "Samba das Cenouras", "Gira que a sorte vem!", "1_4_1", 0, Open, Countries.Brazil, 19),
        new("LUAR", "Luar do Sertão", "Devagar também se ganha.", "2_3_9", 10, Open, Countries.Brazil, 5),
        new("GELATO", "Gelato e Fortuna", "Due palline e un giro.", "0_1_10", 0, Open, Countries.Italy, 10),
        new("GIOSTR", "La Giostra", "Chi entra, resta.", "1_2_24", 15, Open, Countries.Italy, 9),
        new("NONNI", "Nonni Veloci", "Ottant'anni e non sentirli.", "2_6_21", 0, Closed, Countries.Italy, 5),
        new("TEATIM", "Tea at Four", "Biscuits provided. Do bring a story.", "1_4_21", 0, Open, Countries.Britain, 8),
        new("FOXES", "Midnight Foxes", "We only come out for big wins.", "0_6_16", 20, Open, Countries.Britain, 6),
        new("QUEUE", "The Orderly Queue", "After you. No, after you.", "2_2_4", 0, InviteOnly, Countries.Britain, 3),
        new("SIESTA", "Siesta y Suerte", "De dos a cinco, silencio.", "0_5_22", 0, Open, Countries.Spain, 11),
        new("TORTIL", "Con Cebolla", "Siempre con cebolla.", "1_7_12", 0, Open, Countries.Spain, 4),
        new("DUENDE", "El Duende", "Dos y basta.", "2_8_19", 30, Closed, Countries.Spain, 2),
        new("RAINBW", "End of the Rainbow", "The pot is here somewhere.", "1_3_20", 0, Open, Countries.Ireland, 9),
        new("FIDDLE", "Fiddle and Spin", "Tuesdays are for music.", "0_3_21", 10, Open, Countries.Ireland, 5),
        new("TWINS", "The Twins", "There are two of us. Guess.", "2_7_10", 0, Closed, Countries.Ireland, 2),
        new("GRILL", "Backyard Grill", "Bring your own carrots.", "0_2_19", 0, Open, Countries.Australia, 10),
        new("REEF", "Reef Riders", "Salt in the hair, coins in the bag.", "1_8_18", 12, Open, Countries.Australia, 6),
        new("WOMBAT", "Only Wombats", "One wombat so far. He likes it quiet.", "2_1_12", 0, InviteOnly, Countries.Australia, 1),
    ];

    /// <summary>
    /// The order of the names matters: each clan takes the next block of its country's list, and
    /// the first name of the block becomes the founder. Append new names at the end, since one
    /// inserted earlier shifts the members of clans that are yet to be created. A list must be long
    /// enough for all clans of its country, because CreateClan reads the first member of each.
    /// Names must also differ between countries, since they become tags without a country number,
    /// and the second of two equal tags would overwrite the first one's row. Must stay above
    /// Initial, as static fields are initialized from top to bottom.
    /// </summary>
    static readonly Dictionary<int, string> namesByCountry = new()
    {
        [Countries.UnitedStates] = """
            Ava Mason Harper Wyatt Savannah Cody Brooklyn Dakota Peyton Hank Sierra Travis Kelsey Buck Daisy Austin Jolene Rusty
            Madison Clint Skyler Peaches Dallas Mabel Chase Ginger Wade Trixie Boone Callie Tucker Maggie Jasper Lacey Beau Clementina
            Hoyt Birdie Wesley Tammy Earl Magnolia Colt Dixie Grady Rosalee Levi Nellie Huck Opaline Roscoe Tessa Virgil Winona Zeke
            Bonnie Cletus Delia Emmett Fern Gideon Hattie Irving Josie Kit Loretta Merle Nora Orville Pearl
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
            Beatrix Mortimer Olive Rupert Dotty Alfie Winnie
            Juniper Otto Freya Basil Saffron Kasper Luna Moss Biscuit Dandelion Poppy Archie Imogen Barnaby Flossie Monty Primrose
            Angus Nell Clementine Percy Bronwyn Gwen
            """,
        [Countries.Spain] = """
            Marisol Paco Lola Nacho Estrella Chispa
            Carmen Iker Triana Pepe Macarena Jordi Nerea Curro Rosalia Xavi Pilar Tito Candela Unai Maite Rafael Soledad Aitor
            Montse Kiko Alba Gonzalo Ines Sancho
            """,
        [Countries.Ireland] = """
            Maple Fergus Hazel Oona Barley Pip Wren Teasel
            Saoirse Cormac Niamh Declan Aoife Ronan Sorcha Finn Maeve Eamon Orla Cillian Brigid Lorcan Ciara Padraig Deirdre Seamus
            Roisin Tiernan Fiadh Donal
            """,
        [Countries.Australia] = """
            Matilda Bluey Sheila Banjo Jacko Tilly Digger
            Kylie Davo Coral Shazza Jarrah Bindi Macca Wattle Koa Shelly Robbo Marlee Dusty Kirra Gus Opal Nate Willow Bazza Indi
            Sunny Lachie Zara
            """,
    };

    /// <summary>Names of the neighbours in countries that have no names of their own in <see cref="namesByCountry"/>.</summary>
    static readonly string[] otherNames = SplitNames(
        """
        Acorn Bramble Button Caramel Clover Comet Cookie Domino Echo Falcon Firefly Gadget Honeybee Jigsaw Jellybean Kiwi Lantern
        Lollipop Marble Marmalade Meadow Mocha Nutmeg Otter Panda Pebble Pepper Pickle Pixel Plum Pogo Popcorn Puffin Pumpkin Quill
        Raccoon Ripple Rocket Sesame Shadow Skipper Snowdrop Sparrow Sprout Starling Sunbeam Taffy Thimble Tiger Truffle Tumble
        Turnip Velvet Waffle Whisper Wizard Yoyo Zebra Zephyr Ziggy
        """
    );

    /// <summary>The neighbours who exist from the start.</summary>
    public static readonly Neighbour[] Initial = [.. namesByCountry.SelectMany(country => InitialIn(country.Key))];

    /// <summary>
    /// The neighbours that a country gets when the first player from there arrives. Empty if the country has neighbours from the start, or if there is no
    /// country with this number: a corrupt database may contain such numbers.
    /// </summary>
    public static Neighbour[] AddedFor(int country) =>
        namesByCountry.ContainsKey(country) || country is < 0 or > Players.NoCountry
            ? []
            :
            [
                .. Enumerable
                    .Range(country, NeighboursPerCountry)
                    .Select(i => otherNames[i % otherNames.Length])
                    .Select(nick => new Neighbour($"{nick.ToUpperInvariant()}{country}", nick, country)),
            ];

    /// <summary>
    /// The neighbours who are in this clan from the start, the founder first. Skips the neighbours who belong to earlier clans of the same country.
    /// </summary>
    public static IEnumerable<Neighbour> MembersOf(Clan clan)
    {
        // Adds up the sizes of the clans of the same country that stand before this one, wherever
        // they are in the list. For SKAT these are ZUCKER with 16 and NACHTS with 6, so 22 names
        // are skipped and the next three, Wilma, Lukas and Anneke, are its members, with Wilma as
        // the founder. Changing a size or the order therefore moves the members of later clans in
        // that country, though SimulatedWorld leaves clans alone that are already stored. The clan
        // must be equal to an entry of Clans; otherwise the sum covers all clans of its country.
        int taken = Clans.TakeWhile(other => other != clan).Where(other => other.Country == clan.Country).Sum(static other => other.Size);
        return InitialIn(clan.Country).Skip(taken).Take(clan.Size);
    }

    /// <summary>
    /// The country must be a key of namesByCountry, or the lookup throws at the call; so each clan
    /// needs a country with a list there. The neighbours themselves are created only while the
    /// result is enumerated, and again each time. The tag is the name in capitals, such as GRETA
    /// for Greta. The invariant culture keeps it the same on every server: under Turkish rules, the
    /// "i" in Emil would become a different capital, and the stored row would not be found again.
    /// </summary>
    static IEnumerable<Neighbour> InitialIn(int country) =>
        SplitNames(namesByCountry[country]).Select(name => new Neighbour(name.ToUpperInvariant(), name, country));

    /// <summary>
    /// A null separator splits at any white space, so the line breaks in the lists count like
    /// spaces, and empty entries are dropped where several such characters meet. A name therefore
    /// cannot contain a space: two words would become two neighbours. The cast picks the overload,
    /// because a bare null would fit both a string and a char array.
    /// </summary>
    static string[] SplitNames(string text) => text.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);

    /// <param name="Badge">Three numbers, such as "1_5_8": the camp, the ground and the emblem from which clients draw the badge.</param>
    public sealed record Clan(string Tag, string Name, string Description, string Badge, int RequiredLevel, ClanStatus Status, int Country, int Size);
}
