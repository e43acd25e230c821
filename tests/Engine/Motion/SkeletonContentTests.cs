/*
 * Plays every clip of each rig in every skin and collects the pictures that have no file in the
 * art folder. The rigs are read from the source tree, found through the path of this source file,
 * so the tests need that tree on the machine they run on.
 */
using System.Runtime.CompilerServices;
using Hopreel.Engine.Motion;

namespace Hopreel.Tests.Engine.Motion;

public class SkeletonContentTests
{
    static readonly string content = Path.Combine(Path.GetDirectoryName(ThisFile())!, "../../../content");

    public static TheoryData<string> RigFiles => [.. Directory.GetFiles(Path.Combine(content, "rigs"), "*.json").Select(file => Path.GetFileNameWithoutExtension(file))];

    [Theory]
    [MemberData(nameof(RigFiles))]
    public void Every_clip_in_every_skin_finds_its_pictures(string name)
    {
        var rig = RigReader.Read(name, File.ReadAllText(Path.Combine(content, "rigs", name + ".json")), new Log());
        var missing = new SortedSet<string>();
        // "default" is added so that a rig without skins is played too.
        foreach (string skin in rig.SkinNames.Append("default"))
            foreach (string clip in rig.ClipNames)
            {
                var player = new SkeletonPlayer(rig) { Skin = skin };
                bool ended = false;
                player.Completed += _ => ended = true;
                // Pictures can change during a clip, so the slots are checked at every 1/30 s
                // until the clip reports its end.
                for (player.Play(clip, loop: false); !ended; player.Advance(1 / 30f))
                    foreach (var slot in player.Slots)
                        if (!File.Exists(Path.Combine(content, "art", slot.Picture + ".svg"))) missing.Add(slot.Picture);
            }
        Assert.Empty(missing);
        // Without clips the loops would check nothing and the test would pass.
        Assert.NotEmpty(rig.ClipNames);
    }

    static string ThisFile([CallerFilePath] string path = "") => path;
}
