namespace Hopreel.Game.Slot.Rules;

/// <summary>A machine: what is on its reels and what it pays. Each value is explained in content/settings/SlotMachineSettings.json.</summary>
public sealed class SlotMachineSettings
{
    public const int VisibleRows = 3;

    // Content that comes while the game runs brings another machine with the next start: reels, prizes and levels stay in step.
    static readonly PerRun<string> usual = new(() => ResourceManager.GetGameSettings().SlotMachine);

    static readonly PerRun<Dictionary<string, SlotMachineSettings>> known = new(() => []);

    /// <summary>The name of the machine that everybody may play.</summary>
    public static string Usual => usual.Value;

    /// <summary>That machine, which also says how levels grow; what stands here below does for a missing file.</summary>
    public static SlotMachineSettings Shipped => Of(Usual);

    /// <summary>The folder of art that no other machine shows.</summary>
    public string art = "";

    public Symbols[][] strips = [.. Enumerable.Repeat<Symbols[]>(
        [Symbols.Defense, Symbols.Gold, Symbols.Attack, Symbols.Star, Symbols.Bag, Symbols.Energy, Symbols.Gold, Symbols.Raid, Symbols.Bag], 3)];

    /// <summary>Each spin is of a kind, so that wins come in a good order. Else each reel stops by chance.</summary>
    public bool plansSpins = true;

    /// <summary>How many of all spins bring a wild that covers the middle reel. It stands for whatever makes a line win.</summary>
    public float wildShare;

    /// <summary>The rows whose symbols count for wins; 0 is the lowest.</summary>
    public int[] countedRows = [1];

    /// <summary>For each line the row that it crosses on each reel.</summary>
    public int[][] paylines = [[1, 1, 1]];

    /// <summary>Lines through every row of every reel in place of those.</summary>
    public bool createAllPossibleLines;

    /// <summary>The most carrots that the player can stake on each line. Wins are paid as often.</summary>
    public int maxLineBet = 1;

    /// <summary>After how many automatic spins he can let the machine stop. None: it goes on until he stops it.</summary>
    public int[] autoSpinCounts = [];

    public List<PayLine> payTable = [.. Enumerable.Range(0, (int)Symbols.End).Select(symbol =>
        new PayLine { line = [(Symbols)symbol, (Symbols)symbol, (Symbols)symbol], LineEvent = (Symbols)symbol })];

    public CountPays goldPays = new()
    {
        symbol = Symbols.Gold,
        rows = [new() { count = 1, pay = 50 }, new() { count = 2, pay = 150 }, new() { count = 3, pay = 500 }],
    };

    public CountPays bagPays = new()
    {
        symbol = Symbols.Bag,
        rows = [new() { count = 1, pay = 100 }, new() { count = 2, pay = 300 }, new() { count = 3, pay = 1000 }],
    };

    public CountPays scatterPays = new() { use = false, symbol = Symbols.End }, starPays = new() { use = false, symbol = Symbols.Star };

    /// <summary>Coins from which a win sparkles, from which the whole machine celebrates it, and from which it is the greatest.</summary>
    public int fineWin = 300, greatWin = 800, greatestWin = 1000;

    public int starCoins = 800;
    public int energyCarrots = 10;
    public List<int> raidCarrots = [4, 10, 20];
    public List<int> attackPrices = [0, 0, 100, 200, 300, 400, 550, 750];

    /// <summary>Points towards the next level for a spin that wins and one that does not.</summary>
    public float winSpinLevelProgress = 2, loseSpinLevelProgress = .5f;

    /// <summary>The points that the second level needs, and how much more each needs than the one before it.</summary>
    public float firstLevelNeed = 14, levelGrowth = 1.155f;

    /// <summary>Reels turn until the player stops them.</summary>
    public bool manualStop;

    public bool holdToAutoSpin = true, autoPlayFreeSpins = true;

    /// <summary>Seconds from one reel's start to the next.</summary>
    public float spinStartDelay = .05f;

    /// <summary>Seconds and degrees of a reel's backing up, and of its swinging past its stop.</summary>
    public float inRotTime = .2f, inRotAngle = 6, outRotTime = .24f, outRotAngle = 3;

    /// <summary>Seconds that the first reel runs, and that each of the others runs longer. By chance up to so many percent more.</summary>
    public float mainRotateTime = 1.3f, addRotateTime = .35f, mainRotateTimeRandomize = 5;

    /// <summary>Whole rounds of the strip while the first reel runs.</summary>
    public int spinSpeedMultiplier = 3;

    /// <summary>Seconds in which the last reel creeps up to its stop, while it may complete three alike that are worth it.</summary>
    public float breathTime = 1.7f;

    public IEnumerable<string> Pictures => art == "" ? [] : App.Art.NamesIn(art);

    /// <summary>The machine of that name, which may also come with a bundle.</summary>
    public static SlotMachineSettings Of(string name)
    {
        if (known.Value.TryGetValue(name, out var settings)) return settings;
        var added = AssetBundlesLoader.HasInstance ? AssetBundlesLoader.Instance.GetAllSettings<SlotMachineSettings>(name).FirstOrDefault() : null;
        return known.Value[name] = added ?? ResourceManager.GetSettings<SlotMachineSettings>(name);
    }

    public ReelData[] CreateReels() => [.. strips.Select(strip => new ReelData(strip))];

    public int[][] CreateLines() => createAllPossibleLines ? [.. AllLines(strips.Length)] : paylines;

    // From the top row to the lowest, the last reel first.
    static IEnumerable<int[]> AllLines(int reels) =>
        reels == 0 ? [[]] : from line in AllLines(reels - 1) from below in Enumerable.Range(1, VisibleRows) select (int[])[.. line, VisibleRows - below];
}
