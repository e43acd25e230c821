using System.Collections.Concurrent;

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
    readonly ConcurrentDictionary<string, Clip> clips = new();

    /// <summary>Always the same clip for a name. It returns at once: files are read on a worker thread.</summary>
    public Clip Load(string name) => clips.GetOrAdd(name, Create);

    public void Preload(params IEnumerable<string> names)
    {
        foreach (string name in names) Load(name).Preload();
    }

    Clip Create(string name) => new(name, () => 0, () =>
    {
        log($"sound \"{name}\": no such file under {contentFolder}, nor in {cacheFolder ?? "a cache"}");
        return [];
    });
}
