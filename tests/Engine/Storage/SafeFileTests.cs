/*
 * Checks that SafeFile keeps its content through failed writes, crashes, power losses, damage and
 * files held by other programs. Write and WriteBackup return null on success and an error
 * otherwise, and Read returns the parsed content together with the Loss it had to accept. Special
 * disks set as Disk.Current cause the failures. The contents are short texts such as "<1>", which
 * Parse accepts only when they are whole, and most checks read through a new SafeFile, as a
 * restarted program would.
 */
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

    /// <summary>A disk on which one operation, given by its number from 0, fails before it begins or after half of the content was written.</summary>
    sealed class FailingDisk(int at, bool half) : Disk
    {
        /// <summary>
        /// Counts writes and moves together, since either can be the one that fails.
        /// </summary>
        int operation;

        public override void Write(string path, ReadOnlySpan<byte> content, DateTime time, bool flush)
        {
            // The half is written first and Count throws afterwards, so the broken content stays
            // in the file.
            if (operation == at && half)
                base.Write(path, content[..(content.Length / 2)], time, flush);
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
            // The count rises even when this throws, so just one operation fails. With at = 2, the
            // first two pass, the third throws and the fourth passes again.
            if (operation++ == at)
                throw new IOException("No space left on device");
        }
    }

    /// <summary>
    /// A disk that stores flushed files at once and all others only now and then, as btrfs does. After a power loss, the files have the
    /// content that was stored last.
    /// </summary>
    sealed class UnflushedDisk : Disk
    {
        /// <summary>
        /// What would be on the disk after a power loss, by path. Moves are not recorded, so
        /// flushed content comes back under the name it was written to.
        /// </summary>
        readonly Dictionary<string, (byte[] Content, DateTime Time)> stored = [];

        public override void Write(string path, ReadOnlySpan<byte> content, DateTime time, bool flush)
        {
            base.Write(path, content, time, flush);
            if (flush)
                Store(path);
        }

        /// <summary>
        /// Plays the moment at which the file system stores everything by itself. Files that no
        /// longer exist are forgotten.
        /// </summary>
        public void StoreAll(string folder)
        {
            stored.Clear();
            foreach (string file in Directory.GetFiles(folder))
                Store(file);
        }

        /// <summary>
        /// Replaces the whole folder by the stored state, including the times of the files.
        /// </summary>
        public void LosePower(string folder)
        {
            foreach (string file in Directory.GetFiles(folder))
                File.Delete(file);
            foreach (var (path, (content, time)) in stored)
                base.Write(path, content, time, flush: false);
        }

        void Store(string path) => stored[path] = (File.ReadAllBytes(path), File.GetLastWriteTimeUtc(path));
    }

    [Fact]
    public void A_write_that_fails_at_any_step_leaves_either_the_old_or_the_new_content()
    {
        const int writes = 3,
            stepsOfEach = 4;
        // Runs 3 * 4 = 12 failing positions, each with and without half-written content, and gives
        // each run a path of its own.
        for (int at = 0; at < writes * stepsOfEach; at++)
            foreach (bool half in (bool[])[false, true])
            {
                string path = Path.Combine(folder, $"kept{at}{half}");
                // Only the constructor runs while the failing disk is current, so the failures
                // reach this file only if it keeps that disk. Read builds its own SafeFile on the
                // plain disk, and its operations are not counted.
                Disk.Current = new FailingDisk(at, half);
                var file = new SafeFile(path);
                Disk.Current = new();
                string? written = null;
                for (int i = 1; i <= writes; i++)
                {
                    // Holds the last number whose write was reported as successful. If write 2
                    // then fails, both "1" and "2" are allowed, as the new content may already
                    // have been in place.
                    if (file.Write(Content(i)) == null)
                        written = $"{i}";
                    file.WriteBackup();
                    var found = Read(path);
                    Assert.True(found.Value == written || found.Value == $"{i}", $"read {found.Value} after write {i} in {path}");
                    Assert.Equal(Loss.Nothing, found.Loss);
                }
                // A copy that could not be written is written by the next attempt.
                Assert.Null(file.WriteBackup());
                // Leaves the copy as the only source, which must hold the last content reported as
                // written.
                File.Delete(path);
                Assert.Equal(new(written, Loss.Nothing), Read(path));
            }
    }

    [Fact]
    public void Content_that_a_crash_left_in_a_temporary_file_survives_a_failed_write_after_the_restart()
    {
        File.WriteAllText(Kept + ".new", "<1>");
        Assert.Equal("1", Read(Kept).Value);
        // The first operation of this write breaks off halfway. It must not destroy the only
        // content there is.
        Disk.Current = new FailingDisk(0, half: true);
        Assert.NotNull(new SafeFile(Kept).Write(Content(2)));
        Disk.Current = new();
        Assert.Equal(new("1", Loss.Nothing), Read(Kept));
    }

    [Fact]
    public void A_damaged_file_is_restored_from_its_copy_and_the_loss_of_newer_content_is_reported()
    {
        var file = new SafeFile(Kept);
        file.Write(Content(1));
        file.WriteBackup();
        Damage(secondsAfterCopy: 0);
        Assert.Equal(new("1", Loss.Nothing), Read(Kept));
        Assert.Equal("<", File.ReadAllText(Kept + ".damaged-1"));

        Damage(secondsAfterCopy: 3);
        Assert.Equal(new("1", Loss.Some), Read(Kept));
        // Both damaged files are kept, because an earlier one may contain more.
        Assert.True(File.Exists(Kept + ".damaged-2"));

        // The time decides what is reported. A damaged file as old as the copy held nothing newer,
        // while one that is 3 seconds younger did, so the loss is Some.
        void Damage(int secondsAfterCopy)
        {
            File.WriteAllText(Kept, "<");
            File.SetLastWriteTimeUtc(Kept, File.GetLastWriteTimeUtc(Kept + ".last").AddSeconds(secondsAfterCopy));
        }
    }

    [Theory]
    [InlineData(0)]
    [InlineData(3)]
    public void A_crash_loses_nothing_and_a_power_loss_nothing_already_copied_even_if_the_clock_was_ahead(int hours)
    {
        var disk = new UnflushedDisk();
        Disk.Current = disk;
        var file = new SafeFile(Kept);
        file.Write(Content(1));
        // With 3 hours, content 1 bears a later time than contents 2 and 3 would get from the
        // clock. Choosing simply by the latest time would then bring back the old content.
        File.SetLastWriteTimeUtc(Kept, DateTime.UtcNow.AddHours(hours));
        disk.StoreAll(folder);
        file.Write(Content(2));
        file.WriteBackup();
        file.Write(Content(3));
        Assert.Equal(new("3", Loss.Nothing), Read(Kept));

        // Content 3 was not copied and is lost. Content 2 was flushed by WriteBackup and comes
        // back, and reading also puts it into the main file again.
        disk.LosePower(folder);
        Assert.Equal(new("2", Loss.Nothing), Read(Kept));
        Assert.Equal("<2>", File.ReadAllText(Kept));
    }

    // XFS and some other file systems rename a file before its content is on the disk. A power loss then leaves it empty, or full of zeroes.
    [Theory]
    [InlineData(0)]
    [InlineData(3)]
    public void A_file_emptied_by_a_power_loss_is_not_reported_as_damaged(int length)
    {
        var file = new SafeFile(Kept);
        file.Write(Content(1));
        // No copy exists yet, so nothing can be restored, but an emptied file still does not count
        // as damaged.
        Empty();
        Assert.Equal(new(null, Loss.Nothing), Read(Kept));

        file.Write(Content(2));
        file.WriteBackup();
        file.Write(Content(3));
        Empty();
        Assert.Equal(new("2", Loss.Nothing), Read(Kept));
        Assert.Equal("<2>", File.ReadAllText(Kept));

        // The copy was flushed, so a power loss cannot have emptied it: this is damage.
        Empty();
        File.WriteAllBytes(Kept + ".last", new byte[length]);
        Assert.Equal(new(null, Loss.All), Read(Kept));

        void Empty()
        {
            // A length of 3 is that of a real content such as "<1>", so the size alone does not
            // give the emptied file away.
            File.WriteAllBytes(Kept, new byte[length]);
            File.SetLastWriteTimeUtc(Kept, DateTime.UtcNow.AddSeconds(3));
        }
    }

    [Fact]
    public void A_file_in_use_by_another_program_is_waited_for_and_never_treated_as_damaged()
    {
        new SafeFile(Kept).Write(Content(1));
        // A file held for a short time is read after all, while 1000 exceeds what Read waits for.
        // It then reports Unreadable and leaves the file as it was.
        Disk.Current = new FaultyDisk { Held = ("kept", 2) };
        Assert.Equal(new("1", Loss.Nothing), Read(Kept));

        Disk.Current = new FaultyDisk { Held = ("kept", 1000) };
        var held = new SafeFile(Kept);
        Assert.Equal(new(null, Loss.Unreadable), held.Read(Parse));
        Assert.True(held.IsUnreadable);
        Assert.Equal("<1>", File.ReadAllText(Kept));
    }

    static byte[] Content(int number) => Encoding.UTF8.GetBytes($"<{number}>");

    /// <summary>
    /// Returning null marks the content as invalid. Half of "&lt;1&gt;" is one byte, "&lt;", which
    /// has no closing bracket and is refused.
    /// </summary>
    static string? Parse(byte[] content, Action<string> leaveOut) => Encoding.UTF8.GetString(content) is ['<', .. var inner, '>'] ? inner : null;

    static StoredContent<string> Read(string path) => new SafeFile(path).Read(Parse);
}
