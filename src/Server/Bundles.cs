using System.Collections.Concurrent;
using System.Security.Cryptography;

namespace Hopreel.Server;

/// <summary>
/// Content bundles: files with additional content, which clients download. For example, public/v2-bundles/android/gv4/v1/winter.bundle is version 1 of the
/// bundle "winter" for builds of the game with major version 4.
/// </summary>
public static class Bundles
{
    /// <summary>The paths that list the available bundles: one for each major version.</summary>
    internal static readonly Endpoint[] Endpoints =
    [
        .. NumberedFolders(Folder, "gv").Select(major => new Endpoint($"bundles/android/{major.Number}", Needs.Nothing, _ => List(major.Number), "GET")),
    ];

    /// <summary>The list's entries, so that each file is read only once. A file that has changed gets a new entry.</summary>
    static readonly ConcurrentDictionary<(string File, DateTime Written), object> entries = [];

    static string Folder => Path.Combine(RunningServer.PublicFolder, "v2-bundles", "android");

    /// <summary>The newest bundle files for builds with this major version. Works without a running server.</summary>
    public static IEnumerable<string> Files(int major) => NewestVersions(major).Select(bundle => bundle.File);

    static Dictionary<string, object> List(int major) =>
        NewestVersions(major)
            .ToDictionary(
                bundle => Path.GetFileNameWithoutExtension(bundle.File),
                bundle => entries.GetOrAdd((bundle.File, File.GetLastWriteTimeUtc(bundle.File)), _ => Describe(bundle.Version, bundle.File))
            );

    static object Describe(int version, string file)
    {
        byte[] content = File.ReadAllBytes(file);
        return new
        {
            v = version,
            fs = content.Length,
            h = Convert.ToHexStringLower(SHA256.HashData(content)),
        };
    }

    // Returns only the newest version of each bundle.
    static IEnumerable<(int Version, string File)> NewestVersions(int major) =>
        NumberedFolders(Path.Combine(Folder, $"gv{major}"), "v")
            .SelectMany(version => Directory.GetFiles(version.Path, "*.bundle").Select(file => (version.Number, file)))
            .GroupBy(bundle => Path.GetFileName(bundle.file), (_, versions) => versions.MaxBy(bundle => bundle.Number));

    static IEnumerable<(int Number, string Path)> NumberedFolders(string parent, string prefix) =>
        Directory.Exists(parent)
            ? Directory
                .GetDirectories(parent, prefix + "*")
                .Select(folder => (int.TryParse(Path.GetFileName(folder)[prefix.Length..], out int number) ? number : 0, folder))
            : [];
}
