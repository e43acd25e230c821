using System.Security.Cryptography;

namespace Hopreel.Engine;

/// <summary>Settings of a run: its folders, its random seed and the time at which it starts.</summary>
public sealed record AppSettings
{
    /// <summary>Folder with art, sounds, texts and settings. Nothing is written there.</summary>
    public string ContentFolder { get; init; } = Path.Combine(AppContext.BaseDirectory, "content");

    /// <summary>Folder for everything that must not be lost. It is the same for all players of the computer.</summary>
    public required string DataFolder { get; init; }

    /// <summary>Name of the player's own folder in the data folder. Empty for the first player, whose files are in the data folder itself.</summary>
    public string Player { get; init; } = "";

    /// <summary>Folder for the player's saved game, preferences and secrets.</summary>
    public string PlayerFolder => Path.Combine(DataFolder, Player);

    /// <summary>Called when the game starts. The previous run in the same window uses it to pass something on to this one. Null for the first run.</summary>
    public Action? Begin { get; init; }

    /// <summary>Folder for files that can be created again, such as the pixels of pictures. Several runs may share the folder.</summary>
    public string CacheFolder { get; init; } =
        Path.Combine(
            Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify),
            "hopreel",
            "cache"
        );

    /// <summary>The system's folder for pictures, where photographs of the game are saved.</summary>
    public string PicturesFolder { get; init; } = Environment.GetFolderPath(Environment.SpecialFolder.MyPictures, Environment.SpecialFolderOption.DoNotVerify);

    /// <summary>Whether worker threads draw pictures in advance. If false, the game thread draws each picture when it is first shown.</summary>
    public bool DrawsInBackground { get; init; } = true;

    /// <summary>Called at the start and at the end of each frame. Tests wait here, so that a busy computer does not make the work of other threads late.</summary>
    public Action? WaitForOtherThreads { get; init; }

    /// <summary>Seed of the run's random numbers. By default, each run has a different seed, so that players cannot repeat a run.</summary>
    public int Seed { get; init; } = RandomNumberGenerator.GetInt32(int.MaxValue);

    /// <summary>The player's local time when the run starts.</summary>
    public DateTimeOffset StartTime { get; init; } = DateTimeOffset.Now;
}
