using Layer = System.Collections.Generic.IReadOnlyDictionary<string, byte[]>;

namespace Hopreel.Engine.Storage;

/// <summary>
/// The content files of the program, such as art and texts, by their path in the content folder: "art/symbols/gold.svg".
/// Files that are added later form layers above this folder. If a path exists in several layers, the newest file is used.
/// Can be read from any thread.
/// </summary>
public sealed class ContentFiles(string folder)
{
    // The newest layer comes first. The array is never changed, only replaced, because other threads may be reading it.
    volatile Layer[] layers = [];

    /// <summary>Raised when a file is added, removed or replaced, with its path without the extension.</summary>
    public event Action<string>? Changed;

    public bool Has(string path) => Array.Exists(layers, layer => layer.ContainsKey(path)) || File.Exists(FileOf(path));

    /// <summary>Opens the newest file of a path. Throws if there is none.</summary>
    public Stream Open(string path) => OpenAll(path).FirstOrDefault() ?? throw new FileNotFoundException($"Could not find {path}");

    /// <summary>Opens all files of a path, the newest first, for content that adds to older files instead of replacing them.</summary>
    public IEnumerable<Stream> OpenAll(string path)
    {
        foreach (var layer in layers)
            if (layer.TryGetValue(path, out var content))
                yield return new MemoryStream(content, writable: false);
        if (File.Exists(FileOf(path)))
            yield return File.OpenRead(FileOf(path));
    }

    /// <summary>Returns the content of the newest file of a path. Throws if there is none.</summary>
    public byte[] Read(string path)
    {
        using var file = Open(path);
        var content = new byte[file.Length];
        file.ReadExactly(content);
        return content;
    }

    /// <summary>Returns the names of the files in a folder that have this ending, without the ending.</summary>
    public IEnumerable<string> NamesIn(string subfolder, string ending)
    {
        var shipped = new DirectoryInfo(FileOf(subfolder));
        var names = shipped.Exists ? shipped.EnumerateFiles("*" + ending).Select(file => file.Name) : [];
        var later = layers
            .SelectMany(layer => layer.Keys)
            .Where(path => path.StartsWith(subfolder + '/') && path.LastIndexOf('/') == subfolder.Length && path.EndsWith(ending))
            .Select(path => path[(subfolder.Length + 1)..]);
        return names.Union(later).Select(name => name[..^ending.Length]);
    }

    /// <summary>Adds a layer of files above all others.</summary>
    public void Add(Layer layer) => Replace([layer, .. layers], layer);

    public void Remove(Layer layer) => Replace([.. layers.Where(other => other != layer)], layer);

    void Replace(Layer[] next, Layer changed)
    {
        layers = next;
        foreach (string path in changed.Keys)
            Changed.Raise(Path.ChangeExtension(path, null));
    }

    string FileOf(string path) => Path.Combine(folder, path);
}
