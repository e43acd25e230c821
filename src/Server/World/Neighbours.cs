namespace Hopreel.Server.World;

/// <summary>Those who play already when the first player arrives. Add more here: the next hour brings them in.</summary>
static class Neighbours
{
    // Countries by their number in the protocol.
    const int Pictures = 8, Australia = 13, Britain = 224, Ireland = 102, Spain = 198;

    static readonly Clan[] clans =
    [
        new("CLOVER", "Lucky Clovers", "Four leaves each. Everybody is welcome.", "1_2_3", 0, Ireland,
            ["Maple 64", "Fergus 51", "Hazel 44", "Oona 33", "Barley 27", "Pip 19", "Wren 12", "Teasel 6"]),
        new("HATTER", "Hats Off", "We raid politely.", "2_1_5", 5, Britain,
            ["Beatrix 71", "Mortimer 58", "Olive 47", "Rupert 39", "Dotty 30", "Alfie 22", "Winnie 15"]),
        new("CANDY", "Sticky Fingers", "Mallets up, sweets down!", "1_3_2", 10, Spain,
            ["Marisol 83", "Paco 62", "Lola 55", "Nacho 41", "Estrella 36", "Chispa 25"]),
        new("BURROW", "Down Under Burrow", "Awake while you sleep.", "2_2_6", 0, Australia,
            ["Matilda 49", "Bluey 37", "Sheila 29", "Banjo 21", "Jacko 14", "Tilly 8", "Digger 3"]),
    ];

    static readonly string[] loners =
        ["Juniper 90", "Otto 68", "Freya 46", "Basil 35", "Saffron 24", "Kasper 17", "Luna 11", "Moss 7", "Biscuit 4", "Dandelion 2"];

    sealed record Clan(string Tag, string Name, string Description, string Badge, int RequiredLevel, int Country, string[] Members);

    public static void MoveIn(Store store)
    {
        int count = 0;
        foreach (var clan in clans)
        {
            store.Run($"""
                INSERT OR IGNORE INTO clan VALUES (
                    {clan.Tag}, {clan.Name}, {clan.Description}, {clan.Badge}, {clan.RequiredLevel}, 0, {clan.Country}, {TagOf(clan.Members[0])})
                """);
            foreach (string member in clan.Members) Add(member, clan.Country, clan.Tag);
        }
        foreach (string loner in loners) Add(loner, Britain, null);

        // Pictures are known by their owner's identity in the social network. Nobody can log in with a negative one.
        void Add(string player, int country, string? clan) => store.Run($"""
            INSERT OR IGNORE INTO player (tag, nick, level, country, clan, picture, network)
            VALUES ({TagOf(player)}, {player.Split(' ')[0]}, {int.Parse(player.Split(' ')[1])}, {country}, {clan},
                {$"pictures/player-{++count % Pictures + 1}.png"}, (SELECT min(0, min(CAST(network AS INTEGER))) - 1 FROM player))
            """);
    }

    static string TagOf(string player) => player.Split(' ')[0].ToUpperInvariant();
}
