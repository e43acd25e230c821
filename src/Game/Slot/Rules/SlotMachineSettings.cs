using System.Text.Json;
using System.Text.Json.Serialization;

namespace Hopreel.Game.Slot.Rules;

/// <summary>
/// The settings of a slot machine: its reels, what it pays and how it moves. SlotMachineSettings.json
/// and GrandMachine.json in content/settings explain the values that they set.
/// </summary>
public sealed class SlotMachineSettings : IJsonOnDeserialized
{
    public const int VisibleRows = 3;

    // The name of the default machine is read only once per run. Content that is downloaded while the game runs may name
    // another machine, but this applies only from the next start, because reels, prizes and levels must match each other.
    static readonly PerRun<string> defaultName = new(() => ResourceManager.GetGameSettings().SlotMachine);

    static readonly PerRun<Dictionary<string, SlotMachineSettings>> loaded = new(() => []);

    /// <summary>Name of the default machine, which every player may play.</summary>
    public static string DefaultName => defaultName.Value;

    /// <summary>
    /// Settings of the default machine. They also define how player levels grow. If the settings file is missing, the initial values in this class apply.
    /// </summary>
    public static SlotMachineSettings Default => Of(DefaultName);

    /// <summary>Folder with the art that only this machine shows; empty if there is none.</summary>
    public string art = "";

    public Symbols[][] strips =
    [
        .. Enumerable.Repeat<Symbols[]>(
            [Symbols.Defense, Symbols.Gold, Symbols.Attack, Symbols.Star, Symbols.Bag, Symbols.Energy, Symbols.Gold, Symbols.Raid, Symbols.Bag],
            3
        ),
    ];

    /// <summary>
    /// Whether the kind of each spin is planned by <see cref="DdaController"/>, for a good mix of wins. If false, each reel stops at random.
    /// </summary>
    public bool plansSpins = true;

    /// <summary>Share of all spins, 0 to 1, in which a wild covers the middle reel. A wild counts as any symbol that makes a line win.</summary>
    public float wildShare;

    /// <summary>
    /// The rows in which symbols are counted, for wins that depend only on the number of equal symbols, and for features such as quests. 0 is the lowest row.
    /// </summary>
    public int[] countedRows = [1];

    /// <summary>For each payline, the row that it crosses on each reel. 0 is the lowest.</summary>
    public int[][] paylines =
    [
        [1, 1, 1],
    ];

    /// <summary>Whether every possible combination of rows is a payline, instead of those in <see cref="paylines"/>.</summary>
    public bool createAllPossibleLines;

    /// <summary>The most carrots that the player can bet on each line. Wins are multiplied by this bet.</summary>
    public int maxLineBet = 1;

    /// <summary>The numbers of automatic spins that the player can choose from. If empty, automatic spins go on until the player stops them.</summary>
    public int[] autoSpinCounts = [];

    public List<PayLine> payTable =
    [
        .. Enumerable
            .Range(0, (int)Symbols.End)
            .Select(symbol => new PayLine { line = [(Symbols)symbol, (Symbols)symbol, (Symbols)symbol], LineEvent = (Symbols)symbol }),
    ];

    public PayByCount goldPays = new()
    {
        symbol = Symbols.Gold,
        rows = [new() { count = 1, pay = 50 }, new() { count = 2, pay = 150 }, new() { count = 3, pay = 500 }],
    };

    public PayByCount bagPays = new()
    {
        symbol = Symbols.Bag,
        rows = [new() { count = 1, pay = 100 }, new() { count = 2, pay = 300 }, new() { count = 3, pay = 1000 }],
    };

    public PayByCount scatterPays = new() { use = false, symbol = Symbols.End },
        starPays = new() { use = false, symbol = Symbols.Star };

    /// <summary>Coins that a win needs for the style WinStyle.Fine, if the player bets one carrot on each line. Higher bets need more coins.</summary>
    public int fineWin = 300;

    /// <summary>Coins that a win needs for the style WinStyle.Great, if the player bets one carrot on each line. Higher bets need more coins.</summary>
    public int greatWin = 800;

    /// <summary>Coins that a win needs for the style WinStyle.Greatest, if the player bets one carrot on each line. Higher bets need more coins.</summary>
    public int greatestWin = 1000;

    public int starCoins = 800;
    public int energyCarrots = 10;
    public List<int> raidCarrots = [4, 10, 20];
    public List<int> attackPrices = [0, 0, 100, 200, 300, 400, 550, 750];

    /// <summary>Level points that a winning spin brings for each carrot bet.</summary>
    public float winSpinLevelProgress = 2;

    /// <summary>Level points that a lost spin brings for each carrot bet.</summary>
    public float loseSpinLevelProgress = .5f;

    /// <summary>The level points that a player needs for level 2.</summary>
    public float firstLevelNeed = 14;

    /// <summary>Each further level needs this many times as many level points as the one before it.</summary>
    public float levelGrowth = 1.155f;

    /// <summary>
    /// Whether the reels turn until the player stops them, except in automatic and
    /// free spins. If false, the player can still choose this in the settings window.
    /// </summary>
    public bool manualStop;

    public bool holdToAutoSpin = true,
        autoPlayFreeSpins = true;

    /// <summary>Seconds between the start of one reel and the next.</summary>
    public float spinStartDelay = .05f;

    /// <summary>Seconds for which a reel moves back before it starts to turn.</summary>
    public float inRotTime = .2f;

    /// <summary>Degrees by which a reel moves back before it starts to turn, 0 to 10.</summary>
    public float inRotAngle = 6;

    /// <summary>Seconds that a reel takes to overshoot its stop and return to it.</summary>
    public float outRotTime = .24f;

    /// <summary>Degrees by which a reel overshoots its stop, 0 to 10.</summary>
    public float outRotAngle = 3;

    /// <summary>Seconds that the first reel turns.</summary>
    public float mainRotateTime = 1.3f;

    /// <summary>Seconds that each further reel turns longer than the one before it.</summary>
    public float addRotateTime = .35f;

    /// <summary><see cref="mainRotateTime"/> and <see cref="addRotateTime"/> are each extended at random by up to this many percent.</summary>
    public float mainRotateTimeRandomize = 5;

    /// <summary>Full turns of the strip while the first reel runs.</summary>
    public int spinSpeedMultiplier = 3;

    /// <summary>Seconds that the last reel takes to approach its stop if it may complete a line with a reward (<see cref="LinePrize"/>).</summary>
    public float breathTime = 1.7f;

    public IEnumerable<string> Pictures => art == "" ? [] : App.Art.NamesIn(art);

    /// <summary>Returns the settings of a machine by name. Content bundles may change them or add a machine.</summary>
    public static SlotMachineSettings Of(string name) =>
        loaded.Value.TryGetValue(name, out var settings) ? settings : loaded.Value[name] = ResourceManager.GetNewestSettings<SlotMachineSettings>(name);

    public ReelData[] CreateReels() => [.. strips.Select(strip => new ReelData(strip))];

    public int[][] CreateLines() => createAllPossibleLines ? [.. AllLines(strips.Length)] : paylines;

    // Rejects values with which the machine could not be opened, or its mini-games could not be ended. The game then leaves them out and names them in the log.
    void IJsonOnDeserialized.OnDeserialized()
    {
        int payline = Array.FindIndex(paylines, line => line.Length == 0 || line.Length > strips.Length || line.Any(row => row is < 0 or >= VisibleRows));
        if (payline >= 0)
            Reject($"{nameof(paylines)}[{payline}]");
        if (raidCarrots.Count < LinePrize.RabbitCount)
            Reject(nameof(raidCarrots));
        if (attackPrices.Count < LinePrize.MachineCount)
            Reject(nameof(attackPrices));

        static void Reject(string value) => throw new JsonException($"{value} does not fit the machine", $"$.{value}", null, null);
    }

    // All combinations of rows, from the top row to the lowest. The row on the last reel changes fastest.
    static IEnumerable<int[]> AllLines(int reels) =>
        reels == 0
            ? [Array.Empty<int>()]
            : from line in AllLines(reels - 1)
            from below in Enumerable.Range(1, VisibleRows)
            select (int[])[.. line, VisibleRows - below];
}
