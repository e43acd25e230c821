using Layer = System.Collections.Generic.IReadOnlyDictionary<string, byte[]>;

namespace Hopreel.Engine.Storage;

/// <summary>
/// The files that a program is made of, by their path in the content folder: "art/symbols/gold.svg". What comes after the
/// build lies over that folder, layer upon layer, and the newest file of a path counts. Any thread may read.
/// </summary>
public sealed class ContentFiles(string folder)
{
    // The newest first. Never changed, only replaced: others may be reading.
    volatile Layer[] layers = [];

    /// <summary>A file came, went or is another one now; told by its path without the extension.</summary>
    public event Action<string>? Changed;

    public bool Has(string path) => Array.Exists(layers, layer => layer.ContainsKey(path)) || File.Exists(FileOf(path));

    /// <summary>Fails when there is no such file.</summary>
    public Stream Open(string path) => OpenAll(path).FirstOrDefault() ?? throw new FileNotFoundException($"Could not find {path}");

    /// <summary>All files of a path, the newest first: some add to the older ones and do not replace them.</summary>
    public IEnumerable<Stream> OpenAll(string path)
    {
        foreach (var layer in layers)
            if (layer.TryGetValue(path, out var content)) yield return new MemoryStream(content, writable: false);
        if (File.Exists(FileOf(path))) yield return File.OpenRead(FileOf(path));
    }

    /// <inheritdoc cref="Open"/>
    public byte[] Read(string path)
    {
        using var file = Open(path);
        var content = new byte[file.Length];
        file.ReadExactly(content);
        return content;
    }

    /// <summary>The files in a folder that end so, by their names without that ending.</summary>
    public IEnumerable<string> NamesIn(string part, string ending)
    {
        var shipped = new DirectoryInfo(FileOf(part));
        var names = shipped.Exists ? shipped.EnumerateFiles("*" + ending).Select(file => file.Name) : [];
        var later = layers.SelectMany(layer => layer.Keys)
            .Where(path => path.StartsWith(part + '/') && path.LastIndexOf('/') == part.Length && path.EndsWith(ending))
            .Select(path => path[(part.Length + 1)..]);
        return names.Union(later).Select(name => name[..^ending.Length]);
    }

    /// <summary>Lays files over all others.</summary>
    public void Add(Layer layer) => Replace([layer, .. layers], layer);

    public void Remove(Layer layer) => Replace([.. layers.Where(other => other != layer)], layer);

    void Replace(Layer[] next, Layer changed)
    {
        layers = next;
        foreach (string path in changed.Keys) Changed.Raise(Path.ChangeExtension(path, null));
    }

    string FileOf(string path) => Path.Combine(folder, path);
}
