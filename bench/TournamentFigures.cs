using System.Text.Json.Nodes;
using Hopreel.Server;

namespace Hopreel.Bench;

/// <summary>Simulates 1,000 players with different habits in four weekly rounds of the star tournament, and measures how often they win its boxes.</summary>
static class TournamentFigures
{
    const int Players = 1000,
        Weeks = 4,
        DaysOfRound = 4;

    const int Enrol = 1,
        Claim = 5;

    static readonly DateTimeOffset monday = new(2030, 5, 6, 0, 0, 0, TimeSpan.Zero);

    /// <summary>The first and the last place, counted from 0, that win each of the boxes.</summary>
    static readonly (int First, int Last)[] boxes = [(0, 0), (1, 1), (2, 2), (3, 9)];

    /// <summary>The hours of the day at which players come.</summary>
    static readonly int[] hours = [8, 12, 16, 19, 21];

    public static IEnumerable<Figure> Measure() => TemporaryDatabase.Use(MeasureAsync);

    static async Task<Figure[]> MeasureAsync(string databaseFile)
    {
        var clock = new MovedClock { Now = monday };
        using var server = RunningServer.Start(databaseFile, clock: clock);
        using var connection = new ServerConnection(server.Address);
        string[] sessions = await Task.WhenAll(Enumerable.Range(0, Players).Select(connection.LogIn));
        Player[] players = [.. sessions.Select((session, number) => new Player(connection, session, number))];
        for (int week = 0; week < Weeks; week++)
        for (int day = 0; day < DaysOfRound; day++)
            foreach (int hour in hours)
            {
                clock.Now = monday.AddDays(7 * week + day).AddHours(hour);
                await Task.WhenAll(players.Where(player => player.Hour == hour).Select(player => player.Come(week)));
            }
        clock.Now = monday.AddDays(7 * Weeks);
        await Task.WhenAll(players.Select(static player => player.TakeResult()));

        int[] daily = [.. players.Where(static player => player.IsDaily).SelectMany(static player => player.Places)];
        int rarest = boxes.Min(box => daily.Count(place => place >= box.First && place <= box.Last));

        return
        [
            new("star tournaments per win of the rarest box, for daily players", (double)daily.Length / Math.Max(rarest, 1), "", 33),
            new("daily players who win no box in four weeks", WithoutBox(isDaily: true), "%", 10),
            new("occasional players who win no box in four weeks", WithoutBox(isDaily: false), "%", 33),
        ];

        double WithoutBox(bool isDaily) =>
            100
            * players
                .Where(player => player.IsDaily == isDaily)
                .Average(static player => player.Places.Exists(static place => place <= boxes[^1].Last) ? 0 : 1.0);
    }

    static Task<JsonNode> Trigger(ServerConnection connection, string session, int trigger) =>
        connection.Post("social.remotetrigger", $$"""{"triggertype":{{trigger}}}""", session);

    sealed class Player(ServerConnection connection, string session, int number)
    {
        /// <summary>How many stars (cups) the least active players collect per visit on average.</summary>
        const double MinCupsPerVisit = 12;

        /// <summary>The most active players collect this many times as many stars as the least active ones.</summary>
        const double ActivityRange = 8;

        readonly Random chance = new(number);
        readonly double cupsPerVisit = MinCupsPerVisit * Math.Pow(ActivityRange, new Random(~number).NextDouble());
        string saved = "0";
        int cups,
            enrolled = -1;

        public bool IsDaily { get; } = number % 4 != 0;

        public int Hour { get; } = hours[number % hours.Length];

        /// <summary>The player's final place in each round that they took part in, counted from 0.</summary>
        public List<int> Places { get; } = [];

        public async Task Come(int week)
        {
            if (!IsDaily && chance.Next(7) >= 2)
                return;
            if (week != enrolled)
            {
                enrolled = week;
                await TakeResult();
                await Trigger(connection, session, Enrol);
            }
            // Between 30 and 170 percent of the player's average.
            cups += (int)(cupsPerVisit * (.3 + 1.4 * chance.NextDouble()));
            string save = $$$"""{"state":{"tournamentData":{"star":{"collected":{{{cups}}} } } },"previous":{{{saved}}} }""";
            saved = (string)(await connection.Post("state.save", save, session))["date"]!;
        }

        public async Task TakeResult()
        {
            var result = await Trigger(connection, session, Claim);
            if ((bool)result["tagbool"]!)
                Places.Add(int.Parse(((string)result["tagstring"]!).Split('_')[^1]));
        }
    }
}
