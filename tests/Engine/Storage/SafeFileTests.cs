using System.Text;

namespace Hopreel.Tests.Engine.Storage;

public sealed class SafeFileTests : FolderTest
{
    readonly Host host = new();

    string Kept => Path.Combine(folder, "kept");

    public override void Dispose()
    {
        host.Dispose();
        base.Dispose();
    }

    /// <summary>Stops at the given operation: before it, or half-way through a write.</summary>
    sealed class CutDisk(int at, bool half) : Disk
    {
        int operation;

        public override void Write(string path, ReadOnlySpan<byte> content, DateTime time, bool flush)
        {
            if (operation == at && half) base.Write(path, content[..(content.Length / 2)], time, flush);
            Count();
            base.Write(path, content, time, flush);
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

    /// <summary>Stores everything now and then, and in between only what is flushed, as btrfs does.</summary>
    sealed class LateDisk : Disk
    {
        readonly Dictionary<string, (byte[] Content, DateTime Time)> stored = [];

        public override void Write(string path, ReadOnlySpan<byte> content, DateTime time, bool flush)
        {
            base.Write(path, content, time, flush);
            if (flush) Store(path);
        }

        public void StoreAll(string folder)
        {
            stored.Clear();
            foreach (string file in Directory.GetFiles(folder)) Store(file);
        }

        public void Cut(string folder)
        {
            foreach (string file in Directory.GetFiles(folder)) File.Delete(file);
            foreach (var (path, (content, time)) in stored) base.Write(path, content, time, flush: false);
        }

        void Store(string path) => stored[path] = (File.ReadAllBytes(path), File.GetLastWriteTimeUtc(path));
    }

    [Fact]
    public void Cut_at_any_step_it_holds_what_was_written_last_or_was_about_to_be()
    {
        const int writes = 3, stepsOfEach = 4;
        for (int at = 0; at < writes * stepsOfEach; at++)
            foreach (bool half in (bool[])[false, true])
            {
                string path = Path.Combine(folder, $"kept{at}{half}");
                Disk.Current = new CutDisk(at, half);
                var file = new SafeFile(path);
                Disk.Current = new();
                string? written = null;
                for (int i = 1; i <= writes; i++)
                {
                    if (file.Write(Content(i)) == null) written = $"{i}";
                    file.Copy();
                    var found = Read(path);
                    Assert.True(found.Value == written || found.Value == $"{i}", $"{found.Value} after {i} in {path}");
                    Assert.Equal(Loss.Nothing, found.Loss);
                }
            }
    }

    [Fact]
    public void The_copy_stands_in_for_a_damaged_file_and_tells_whether_anything_newer_is_lost()
    {
        var file = new SafeFile(Kept);
        file.Write(Content(1));
        file.Copy();
        Damage(secondsAfterCopy: 0);
        Assert.Equal(new("1", Loss.Nothing), Read(Kept));
        Assert.Equal("<", File.ReadAllText(Kept + ".damaged-1"));

        Damage(secondsAfterCopy: 3);
        Assert.Equal(new("1", Loss.Some), Read(Kept));

        void Damage(int secondsAfterCopy)
        {
            File.WriteAllText(Kept, "<");
            File.SetLastWriteTimeUtc(Kept, File.GetLastWriteTimeUtc(Kept + ".last").AddSeconds(secondsAfterCopy));
        }
    }

    [Theory]
    [InlineData(0)]
    [InlineData(3)]
    public void A_kill_loses_nothing_and_a_power_cut_nothing_that_was_copied_even_if_the_clock_was_ahead(int hours)
    {
        var disk = new LateDisk();
        Disk.Current = disk;
        var file = new SafeFile(Kept);
        file.Write(Content(1));
        File.SetLastWriteTimeUtc(Kept, DateTime.UtcNow.AddHours(hours));
        disk.StoreAll(folder);
        file.Write(Content(2));
        file.Copy();
        file.Write(Content(3));
        Assert.Equal(new("3", Loss.Nothing), Read(Kept));

        disk.Cut(folder);
        Assert.Equal(new("2", Loss.Nothing), Read(Kept));
        Assert.Equal("<2>", File.ReadAllText(Kept));
    }

    // XFS and others put a file in its place before its content is there.
    [Theory]
    [InlineData(0)]
    [InlineData(3)]
    public void A_file_that_a_power_cut_has_emptied_is_no_damage_to_tell_of(int length)
    {
        var file = new SafeFile(Kept);
        file.Write(Content(1));
        Empty();
        Assert.Equal(new(null, Loss.Nothing), Read(Kept));

        file.Write(Content(2));
        file.Copy();
        file.Write(Content(3));
        Empty();
        Assert.Equal(new("2", Loss.Nothing), Read(Kept));
        Assert.Equal("<2>", File.ReadAllText(Kept));

        // No power cut empties the copy, too.
        Empty();
        File.WriteAllBytes(Kept + ".last", new byte[length]);
        Assert.Equal(new(null, Loss.All), Read(Kept));

        void Empty()
        {
            File.WriteAllBytes(Kept, new byte[length]);
            File.SetLastWriteTimeUtc(Kept, DateTime.UtcNow.AddSeconds(3));
        }
    }

    [Fact]
    public void What_another_program_holds_is_waited_for_and_never_taken_for_damaged()
    {
        new SafeFile(Kept).Write(Content(1));
        Disk.Current = new TroubledDisk { Held = ("kept", 2) };
        Assert.Equal(new("1", Loss.Nothing), Read(Kept));

        Disk.Current = new TroubledDisk { Held = ("kept", 1000) };
        var held = new SafeFile(Kept);
        Assert.Equal(new(null, Loss.Unreadable), held.Read(Parse));
        Assert.True(held.IsUnreadable);
        Assert.Equal("<1>", File.ReadAllText(Kept));
    }

    static byte[] Content(int number) => Encoding.UTF8.GetBytes($"<{number}>");

    static string? Parse(byte[] content, Action<string> leaveOut) =>
        Encoding.UTF8.GetString(content) is ['<', .. var inner, '>'] ? inner : null;

    static StoredContent<string> Read(string path) => new SafeFile(path).Read(Parse);
}
