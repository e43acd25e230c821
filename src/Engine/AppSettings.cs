using System.Security.Cryptography;

namespace Hopreel.Engine;

/// <summary>Where a run finds its content and keeps what it stores.</summary>
public sealed record AppSettings
{
    /// <summary>Art, sounds, texts and settings; read only.</summary>
    public string ContentFolder { get; init; } = Path.Combine(AppContext.BaseDirectory, "content");

    /// <summary>Saves and preferences: what must outlive the run.</summary>
    public required string DataFolder { get; init; }

    /// <summary>What can be made again, such as drawn pictures. Runs may share it.</summary>
    public string CacheFolder { get; init; } = Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify), "hopreel", "cache");

    /// <summary>Where players look for their pictures.</summary>
    public string PicturesFolder { get; init; } = Environment.GetFolderPath(Environment.SpecialFolder.MyPictures, Environment.SpecialFolderOption.DoNotVerify);

    /// <summary>Whether pictures are drawn ahead when asked. Off, asking for it costs nothing, and each is drawn when it is first shown.</summary>
    public bool DrawsAhead { get; init; } = true;

    /// <summary>All chance in a run begins with it. Nobody else has the player's, nor has he the same again.</summary>
    public int Seed { get; init; } = RandomNumberGenerator.GetInt32(int.MaxValue);

    /// <summary>What the player's wall clock shows at the start.</summary>
    public DateTimeOffset Start { get; init; } = DateTimeOffset.Now;
}
