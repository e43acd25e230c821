namespace Hopreel.Tests.Engine.Storage;

public class CacheFolderTests
{
    [Fact]
    public void Only_what_nobody_has_used_for_long_is_cleared_away()
    {
        var folder = Directory.CreateTempSubdirectory("hopreel-cache-");
        string Old(string name)
        {
            string file = Path.Combine(folder.CreateSubdirectory("pictures").FullName, name);
            File.WriteAllText(file, name);
            File.SetLastWriteTimeUtc(file, DateTime.UtcNow.AddDays(-70));
            return file;
        }
        string used = Old("used"), forgotten = Old("forgotten");
        CacheFolder.MarkUsed(used);
        CacheFolder.Sweep(folder.FullName);
        Assert.True(File.Exists(used));
        Assert.False(File.Exists(forgotten));
        folder.Delete(recursive: true);
    }

    [Fact]
    public void A_disk_that_is_nearly_full_keeps_its_last_room_for_the_save()
    {
        var folder = Directory.CreateTempSubdirectory("hopreel-cache-");
        string file = Path.Combine(folder.FullName, "picture");
        CacheFolder.Keep(file, static stream => stream.WriteByte(1), leftFree: long.MaxValue);
        CacheFolder.Keep(file, static stream =>
        {
            stream.WriteByte(1);
            throw new IOException("No space left on device");
        });
        Assert.Empty(folder.GetFiles());
        CacheFolder.Keep(file, static stream => stream.WriteByte(1));
        Assert.Equal([1], File.ReadAllBytes(Assert.Single(folder.GetFiles()).FullName));
        folder.Delete(recursive: true);
    }
}
