using System.Security.Cryptography;
using Hopreel.Server.Door;

namespace Hopreel.Server;

/// <summary>Content that games fetch after the build: public/v2-bundles/android/gv4/v1/winter.bundle is version 1 of "winter" for builds of major version 4.</summary>
static class Bundles
{
    /// <summary>A list for each major version.</summary>
    public static readonly ServerPath[] Lists = [.. Folders(Path.Combine(GameServer.FilesFolder, "v2-bundles", "android"), "gv")
        .Select(major =>
        {
            var list = new Lazy<object>(() => List(major.Path));
            return new ServerPath($"bundles/android/{major.Number}", Needs.Nothing, _ => list.Value, "GET");
        })];

    // The newest version of each name.
    static Dictionary<string, object> List(string major) => Folders(major, "v")
        .SelectMany(version => Directory.GetFiles(version.Path, "*.bundle").Select(file => (version.Number, Name: Path.GetFileNameWithoutExtension(file), File: file)))
        .GroupBy(bundle => bundle.Name)
        .ToDictionary(versions => versions.Key, versions =>
        {
            var (number, _, file) = versions.MaxBy(bundle => bundle.Number);
            byte[] content = File.ReadAllBytes(file);
            return (object)new { v = number, fs = content.Length, h = Convert.ToHexStringLower(SHA256.HashData(content)) };
        });

    static IEnumerable<(int Number, string Path)> Folders(string parent, string prefix) => Directory.Exists(parent)
        ? Directory.GetDirectories(parent, prefix + "*").Select(folder => (int.TryParse(Path.GetFileName(folder)[prefix.Length..], out int number) ? number : 0, folder))
        : [];
}
