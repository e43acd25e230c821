using System.Collections.Concurrent;
using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text.Json;
using System.Text.Json.Serialization;
using Hopreel.Engine.Sound.Synthesis;

namespace Hopreel.Engine.Sound;

// A sound on its way from its file to the loudspeaker:
//
//     Recipe, Score    what the file says: a short sound is a recipe, music is a score
//     Piece            its notes, with their times and instruments. A sound with several versions (takes) has a piece for each
//     Renderer         computes the samples of a piece. SoundBank keeps them in a cache file for the next start
//     Clip             the samples of all takes, made when they are first needed
//     AudioSource      plays clips. Each clip that is being played is a Voice
//     Mixer            adds up what all sources play
//     SoundDevice      passes the mix on to the system

/// <summary>
/// Loads the sounds and the music of the content by file name. A missing or broken sound is logged once and plays as silence.
/// </summary>
public sealed class SoundBank
{
    static readonly JsonSerializerOptions format = new(JsonSerializerDefaults.Web)
    {
        NumberHandling = JsonNumberHandling.Strict,
        UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow,
        ReadCommentHandling = JsonCommentHandling.Skip,
        AllowTrailingCommas = true,
    };

    readonly ContentFiles content;
    readonly string? cacheFolder;
    readonly Action<string> log;
    readonly ConcurrentDictionary<string, Clip> clips = new();

    /// <param name="cacheFolder">Folder in which rendered sounds are cached for the next start. Null: no cache.</param>
    /// <param name="log">Logs an error. Called from any thread.</param>
    public SoundBank(ContentFiles content, string? cacheFolder, Action<string> log)
    {
        (this.content, this.cacheFolder, this.log) = (content, cacheFolder, log);
        content.Changed += path =>
        {
            // Clears all sounds, because any of them may use the instrument that has changed.
            if (path.StartsWith("sounds/instruments/"))
                clips.Clear();
            else if (path.StartsWith("sounds/") || path.StartsWith("music/"))
                clips.TryRemove(Path.GetFileName(path), out _);
        };
    }

    /// <summary>Returns the clip with this name: the same object until its files change. The files are read only when the clip is first used.</summary>
    public Clip Load(string name) => clips.GetOrAdd(name, Create);

    /// <summary>
    /// Renders all sounds that are not cached yet, on a worker thread, one after another and the music last, so that no sound is late when it is
    /// first played.
    /// </summary>
    public void Preload() =>
        ThreadPool.QueueUserWorkItem(_ =>
        {
            foreach (string name in content.NamesIn("sounds", ".json").Concat(content.NamesIn("music", ".json")))
            {
                Load(name).MakeSamples();
                Memory.ReturnUnused();
            }
        });

    Clip Create(string name)
    {
        var sound = new Lazy<ParsedSound?>(() => TryOrLog(name, () => Parse(name)));
        return new(
            name,
            () => sound.Value is { } parsed ? (parsed.Takes[0].Frames, parsed.Takes[0].Manner) : default,
            () => sound.Value is { } parsed ? TryOrLog(name, () => ReadCached(name, parsed) ?? Render(name, parsed)) : default
        );
    }

    ParsedSound Parse(string name)
    {
        // The hash covers all files that the sound is made of, so a changed instrument changes every sound that uses it.
        // It also covers the build of the engine, which may render differently.
        using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        hash.AppendData(typeof(SoundBank).Module.ModuleVersionId.ToByteArray());
        string sound = $"sounds/{name}.json",
            music = $"music/{name}.json";
        Piece[] takes = content.Has(music) ? [Open<Score>(music).ToPiece(Instrument)] : Open<Recipe>(sound).ToTakes(Instrument);
        return new(takes, hash.GetHashAndReset());

        Instrument Instrument(string instrument) => Open<Instrument>($"sounds/instruments/{instrument}.json");

        T Open<T>(string file)
        {
            byte[] json = content.Read(file);
            hash.AppendData(json);
            try
            {
                // Reads a stream, because only then a byte order mark is skipped. Some editors on Windows write one.
                return JsonSerializer.Deserialize<T>(new MemoryStream(json), format) ?? throw new JsonException("it is empty");
            }
            catch (JsonException e)
            {
                throw new FormatException($"{Path.GetFileName(file)}: {e.Message}");
            }
        }
    }

    ReadOnlyMemory<short> Render(string name, ParsedSound sound)
    {
        var samples = new short[sound.Samples];
        int frames = sound.Takes[0].Frames;
        for (int i = 0; i < sound.Takes.Length; i++)
            Renderer.Render(sound.Takes[i], samples.AsSpan(i * frames * 2, frames * 2));
        if (cacheFolder == null)
            return samples;
        CacheFolder.Write(CacheFile(name), file =>
        {
            file.Write(sound.Hash);
            file.Write(MemoryMarshal.AsBytes(samples.AsSpan()));
        });
        return ReadCached(name, sound) ?? samples;
    }

    // Returns the samples from the cache, if they were rendered from the same files.
    ReadOnlyMemory<short>? ReadCached(string name, ParsedSound sound)
    {
        if (cacheFolder == null || !File.Exists(CacheFile(name)))
            return null;
        try
        {
            using var file = File.OpenRead(CacheFile(name));
            Span<byte> hash = stackalloc byte[SHA256.HashSizeInBytes];
            if (file.Length != hash.Length + sound.Samples * sizeof(short))
                return null;
            file.ReadExactly(hash);
            if (!hash.SequenceEqual(sound.Hash))
                return null;
            CacheFolder.MarkUsed(CacheFile(name));
            return new MappedSamples(file, hash.Length, sound.Samples).Memory;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    string CacheFile(string name) => Path.Combine(cacheFolder!, name + ".pcm");

    T? TryOrLog<T>(string name, Func<T> work)
    {
        try
        {
            return work();
        }
        catch (Exception e)
        {
            log($"sound \"{name}\": {e.Message}");
            return default;
        }
    }

    /// <summary>The content of a sound's files, ready to be rendered.</summary>
    /// <param name="Takes">The variants of the sound. All have the same length.</param>
    /// <param name="Hash">Identifies the files and the build of the engine.</param>
    sealed record ParsedSound(Piece[] Takes, byte[] Hash)
    {
        public int Samples => Takes.Length * Takes[0].Frames * 2;
    }
}
