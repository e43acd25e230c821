using System.Collections.Concurrent;
using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text.Json;
using System.Text.Json.Serialization;
using Hopreel.Engine.Sound.Synthesis;

namespace Hopreel.Engine.Sound;

/// <summary>
/// The sounds and the music under a content folder, by file name. A sound that is missing or broken is told once
/// and plays as silence.
/// </summary>
/// <param name="contentFolder">Holds the folders "sounds" and "music".</param>
/// <param name="cacheFolder">Where rendered sounds are kept for the next start; null keeps none.</param>
/// <param name="log">Called from any thread.</param>
public sealed class SoundBank(string contentFolder, string? cacheFolder, Action<string> log)
{
    static readonly JsonSerializerOptions format = new(JsonSerializerDefaults.Web)
    {
        NumberHandling = JsonNumberHandling.Strict,
        UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow,
        ReadCommentHandling = JsonCommentHandling.Skip,
        AllowTrailingCommas = true,
    };

    readonly ConcurrentDictionary<string, Clip> clips = new();
    int framesSinceSweep;

    /// <summary>Always the same clip for a name. It returns at once: files are read on a worker thread.</summary>
    public Clip Load(string name) => clips.GetOrAdd(name, Create);

    /// <summary>
    /// Renders what the cache lacks, one sound after the other on a worker thread, and music last. Then none comes late
    /// when it is first played, and memory holds only what has been heard.
    /// </summary>
    public void Preload() => ThreadPool.QueueUserWorkItem(_ =>
    {
        string[] folders = [Path.Combine(contentFolder, "sounds"), Path.Combine(contentFolder, "music")];
        foreach (string file in folders.Where(Directory.Exists).SelectMany(folder => Directory.EnumerateFiles(folder, "*.json")))
        {
            string name = Path.GetFileNameWithoutExtension(file);
            Guarded(name, () =>
            {
                var written = Read(name);
                using var kept = OpenKept(name, written);
                if (kept == null) Render(name, written);
                return written;
            });
        }
    });

    Clip Create(string name)
    {
        var written = new Lazy<Written?>(() => Guarded(name, () => Read(name)));
        return new(name,
            () => written.Value is { } found ? (found.Takes[0].Frames, found.Takes[0].Manner) : default,
            () => written.Value is { } found ? Guarded(name, () => FromCache(name, found) ?? Render(name, found)) ?? [] : []);
    }

    Written Read(string name)
    {
        // What it is made of counts as well: a changed instrument changes every sound that uses it. So does a changed engine.
        using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        hash.AppendData(typeof(SoundBank).Module.ModuleVersionId.ToByteArray());
        string sound = Path.Combine(contentFolder, "sounds", name + ".json"), music = Path.Combine(contentFolder, "music", name + ".json");
        Piece[] takes = File.Exists(music) ? [Open<Score>(music).ToPiece(Instrument)] : Open<Recipe>(sound).ToTakes(Instrument);
        return new(takes, hash.GetHashAndReset());

        Instrument Instrument(string instrument) => Open<Instrument>(Path.Combine(contentFolder, "sounds", "instruments", instrument + ".json"));

        T Open<T>(string file)
        {
            byte[] content = File.ReadAllBytes(file);
            hash.AppendData(content);
            try { return JsonSerializer.Deserialize<T>(content, format) ?? throw new JsonException("it is empty"); }
            catch (JsonException e) { throw new FormatException($"{Path.GetFileName(file)}: {e.Message}"); }
        }
    }

    short[] Render(string name, Written written)
    {
        var samples = new short[written.Samples];
        int frames = written.Takes[0].Frames;
        for (int i = 0; i < written.Takes.Length; i++) Renderer.Render(written.Takes[i], samples.AsSpan(i * frames * 2, frames * 2));
        SweepUp(samples.Length / 2);
        if (cacheFolder == null) return samples;
        try
        {
            // Written beside and renamed, so that another run never reads half a file.
            string beside = Path.Combine(cacheFolder, Path.GetRandomFileName());
            Directory.CreateDirectory(cacheFolder);
            using (var file = File.Create(beside))
            {
                file.Write(written.Hash);
                file.Write(MemoryMarshal.AsBytes(samples.AsSpan()));
            }
            File.Move(beside, CacheFile(name), overwrite: true);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { log($"sound \"{name}\" is not kept: {e.Message}"); }
        return samples;
    }

    // Rendering leaves much more memory behind than its result takes, and the collector would be in no hurry.
    void SweepUp(int frames)
    {
        if (Interlocked.Add(ref framesSinceSweep, frames) < 20 * Clip.Rate) return;
        framesSinceSweep = 0;
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);
    }

    short[]? FromCache(string name, Written written)
    {
        try
        {
            using var kept = OpenKept(name, written);
            if (kept == null) return null;
            var samples = new short[written.Samples];
            kept.ReadExactly(MemoryMarshal.AsBytes(samples.AsSpan()));
            return samples;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { return null; }
    }

    // The kept file at the beginning of its samples, if it was made of the same.
    FileStream? OpenKept(string name, Written written)
    {
        if (cacheFolder == null || !File.Exists(CacheFile(name))) return null;
        var file = File.OpenRead(CacheFile(name));
        Span<byte> hash = stackalloc byte[SHA256.HashSizeInBytes];
        if (file.Length == hash.Length + written.Samples * sizeof(short) && file.ReadAtLeast(hash, hash.Length) > 0 && hash.SequenceEqual(written.Hash)) return file;
        file.Dispose();
        return null;
    }

    string CacheFile(string name) => Path.Combine(cacheFolder!, name + ".pcm");

    T? Guarded<T>(string name, Func<T> work) where T : class
    {
        try { return work(); }
        catch (Exception e)
        {
            log($"sound \"{name}\": {e.Message}");
            return null;
        }
    }

    /// <param name="Takes">All of one length.</param>
    sealed record Written(Piece[] Takes, byte[] Hash)
    {
        public int Samples => Takes.Length * Takes[0].Frames * 2;
    }
}
