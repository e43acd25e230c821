/*
 * Checks who may use a folder locked by LockedFolder.TryLock, and for how long. The result holds
 * the lock until it is disposed, and its Disk is what a Host installs as Disk.Current, so the
 * writes of a SafeFile go through it.
 */
namespace Hopreel.Tests.Engine.Storage;

public sealed class LockedFolderTests : FolderTest
{
    [Fact]
    public async Task A_second_program_signals_the_first_and_gets_the_folder_only_after_the_first_has_ended()
    {
        var first = LockedFolder.TryLock(folder)!;
        Assert.False(first.WasStartedAgain());

        var second = Task.Run(() => LockedFolder.TryLock(folder + "/."));
        // WasStartedAgain reports a signal once and then returns to false. The check of
        // IsCompleted ends the loop even if no signal is seen.
        while (!first.WasStartedAgain() && !second.IsCompleted)
            await Task.Delay(1);
        Assert.Null(await second);
        Assert.False(first.WasStartedAgain());

        var third = Task.Run(() => LockedFolder.TryLock(folder));
        await Task.Delay(50);
        first.Dispose();
        using var taken = await third;
        Assert.NotNull(taken);
    }

    [Fact]
    public void Files_on_a_disk_mounted_over_the_folder_after_the_start_are_not_overwritten()
    {
        string place = Path.Combine(folder, "data"),
            save = Path.Combine(place, "save"),
            disk = Path.Combine(folder, "disk");
        LockedFolder.TryLock(place)!.Dispose();
        File.WriteAllText(save, "of months");
        // A day-old time makes this lock file differ from one that is created at the same place
        // now.
        File.SetLastWriteTimeUtc(Path.Combine(place, "lock"), DateTime.UtcNow.AddDays(-1));
        Directory.Move(place, disk);

        using var taken = LockedFolder.TryLock(place)!;
        using var host = new Host(() => Disk.Current = taken.Disk);
        var file = new SafeFile(save);
        Assert.Null(file.Write("new"u8.ToArray()));
        // Swapping the folders imitates mounting: the same path now leads to other files, so both
        // writes must return an error.
        Directory.Move(place, place + " below");
        Directory.Move(disk, place);
        Assert.NotNull(file.Write("newer"u8.ToArray()));
        Assert.NotNull(file.WriteBackup());
        Assert.Equal("of months", File.ReadAllText(save));
    }

    [Fact]
    public void The_folder_stays_locked_and_writable_after_the_run_has_ended_until_it_is_released()
    {
        using var taken = LockedFolder.TryLock(folder)!;
        new Host(() => Disk.Current = taken.Disk).Dispose();
        // Assert.Throws wants exactly IOException, so a missing lock file would fail here too.
        Assert.Throws<IOException>(() => File.OpenRead(Path.Combine(folder, "lock")));
        taken.Disk.Create(Path.Combine(folder, "last")).Dispose();
    }
}
