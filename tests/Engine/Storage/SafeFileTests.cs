using System.Text;

namespace Hopreel.Tests.Engine.Storage;

public class SafeFileTests
{
    /// <summary>Stops at the given operation: before it, or half-way through a write.</summary>
    sealed class CutDisk(int at, bool half) : Disk
    {
        int operation;

        public override void Write(string path, ReadOnlySpan<byte> content, bool flush)
        {
            if (operation == at && half) base.Write(path, content[..(content.Length / 2)], flush);
            Count();
            base.Write(path, content, flush);
        }

        public override void Replace(string path, string place, string copy)
        {
            Count();
            base.Replace(path, place, copy);
        }

        public override void Move(string path, string place)
        {
            Count();
            base.Move(path, place);
        }

        void Count()
        {
            if (operation++ == at) throw new IOException("No space left on device");
        }
    }

    [Fact]
    public void A_write_cut_at_any_step_leaves_the_content_before_it_or_the_new_one()
    {
        const int writes = 3;
        for (int at = 0; at < writes * 2; at++)
            foreach (bool half in (bool[])[false, true])
            {
                using var host = new Host();
                var path = Path.Combine(host.App.Settings.DataFolder, "kept");
                Disk.Current = new CutDisk(at, half);
                var file = new SafeFile(path);
                string? expected = null;
                for (int i = 0; i < writes; i++)
                {
                    var problem = file.Write(Content(i));
                    if (problem == null) expected = i.ToString();
                    Assert.Equal(expected, Read(path));
                }
                Assert.Null(file.Write(Content(writes)));
                Assert.Equal(writes.ToString(), Read(path));
            }
    }

    [Fact]
    public void A_damaged_file_gives_way_to_the_copy_and_never_takes_its_place()
    {
        using var host = new Host();
        var path = Path.Combine(host.App.Settings.DataFolder, "kept");
        var file = new SafeFile(path);
        file.Write(Content(1));
        file.Write(Content(2));

        File.WriteAllText(path, "<tw");
        var found = file.Read(Parse);
        Assert.Equal(("1", true), (found.Value, found.Damaged));
        Assert.Equal("<tw", File.ReadAllText(path + ".damaged-1"));

        file.Write(Content(3));
        File.WriteAllText(path, "");
        Assert.Equal("1", file.Read(Parse).Value);
    }

    [Fact]
    public void Content_that_was_about_to_take_its_place_saves_what_a_damaged_file_without_a_copy_would_lose()
    {
        using var host = new Host();
        var path = Path.Combine(host.App.Settings.DataFolder, "kept");
        File.WriteAllText(path, "<1");
        File.WriteAllText(path + ".new", "<2>");
        Assert.Equal("2", Read(path));
    }

    [Fact]
    public void A_power_cut_that_takes_all_that_was_not_flushed_leaves_what_was()
    {
        using var host = new Host();
        var path = Path.Combine(host.App.Settings.DataFolder, "kept");
        var file = new SafeFile(path);
        file.Write(Content(1), flush: true);
        file.Write(Content(2));
        file.Write(Content(3));
        foreach (var recent in (string[])[path, path + ".last"]) File.WriteAllBytes(recent, new byte[3]);
        Assert.Equal("1", Read(path));
    }

    static byte[] Content(int number) => Encoding.UTF8.GetBytes($"<{number}>");

    static string? Parse(byte[] content) =>
        Encoding.UTF8.GetString(content) is ['<', .. var inner, '>'] ? inner : null;

    static string? Read(string path) => new SafeFile(path).Read(Parse).Value;
}
