namespace Hopreel.Tests.Engine.Storage;

public sealed class LockedFolderTests : FolderTest
{
    [Fact]
    public async Task A_second_start_calls_the_first_and_gets_the_folder_once_that_has_ended()
    {
        var first = LockedFolder.Take(folder)!;
        Assert.False(first.WasCalled());

        var second = Task.Run(() => LockedFolder.Take(folder + "/."));
        while (!first.WasCalled() && !second.IsCompleted) await Task.Delay(1);
        Assert.Null(await second);
        Assert.False(first.WasCalled());

        var third = Task.Run(() => LockedFolder.Take(folder));
        await Task.Delay(50);
        first.Dispose();
        using var taken = await third;
        Assert.NotNull(taken);
    }

    [Fact]
    public void What_a_disk_brings_that_is_mounted_after_the_start_is_not_written_over()
    {
        string place = Path.Combine(folder, "data"), save = Path.Combine(place, "save"), disk = Path.Combine(folder, "disk");
        LockedFolder.Take(place)!.Dispose();
        File.WriteAllText(save, "of months");
        File.SetLastWriteTimeUtc(Path.Combine(place, "lock"), DateTime.UtcNow.AddDays(-1));
        Directory.Move(place, disk);

        using var taken = LockedFolder.Take(place)!;
        using var host = new Host(() => Disk.Current = taken.Disk);
        var file = new SafeFile(save);
        Assert.Null(file.Write("new"u8.ToArray()));
        Directory.Move(place, place + " below");
        Directory.Move(disk, place);
        Assert.NotNull(file.Write("newer"u8.ToArray()));
        Assert.NotNull(file.Copy());
        Assert.Equal("of months", File.ReadAllText(save));
    }

    [Fact]
    public void A_run_that_ends_has_the_folder_until_all_is_stored()
    {
        using var taken = LockedFolder.Take(folder)!;
        new Host(() => Disk.Current = taken.Disk).Dispose();
        Assert.Throws<IOException>(() => File.OpenRead(Path.Combine(folder, "lock")));
        taken.Disk.Create(Path.Combine(folder, "last")).Dispose();
    }
}
