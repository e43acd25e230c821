/*
 * Checks that ProtectedStore gives secrets back after a restart, and what happens when its key or
 * the disk fails. The secrets lie in one file and the key in a second one next to it, which has a
 * copy ending in ".last". Each test sets values under one Host and reads them under another on the
 * same folder.
 */
namespace Hopreel.Tests.Engine.Storage;

public sealed class ProtectedStoreTests : FolderTest
{
    string StoredFile => Path.Combine(folder, "protected");

    string KeyFile => StoredFile + ".key";

    Host Start(Disk? disk = null) => new(() => Disk.Current = disk ?? new(), folder);

    [Fact]
    public void Secrets_are_restored_but_cannot_be_read_from_the_file_or_with_another_key()
    {
        using (Start())
            ProtectedStore.Set("token", "sesame");
        using (Start())
            Assert.Equal("sesame", ProtectedStore.Get("token"));

        Assert.DoesNotContain("sesame", File.ReadAllText(StoredFile));
        if (!OperatingSystem.IsWindows())
            Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(KeyFile));

        // The pattern also matches the copy of the key, from which the key could otherwise be
        // restored.
        foreach (var key in Directory.GetFiles(folder, "*.key*"))
            File.Delete(key);
        using (Start())
            Assert.Null(ProtectedStore.Get("token"));
    }

    [Fact]
    public void New_secrets_can_be_stored_after_all_were_deleted()
    {
        using (Start())
        {
            ProtectedStore.Set("token", "sesame");
            ProtectedStore.DeleteAll();
            ProtectedStore.Set("device", "new");
        }
        using (Start())
            Assert.Equal((null, "new"), (ProtectedStore.Get("token"), ProtectedStore.Get("device")));
    }

    [Fact]
    public void No_secret_is_lost_if_the_key_file_is_damaged_or_unreadable()
    {
        using (Start())
            ProtectedStore.Set("token", "sesame");
        var key = File.ReadAllBytes(KeyFile);
        key[5] ^= 1;
        // Both damaged keys keep their length, and the intact ".last" copy is still there to
        // replace them.
        foreach (byte[] damaged in (byte[][])[key, new byte[key.Length]])
        {
            File.WriteAllBytes(KeyFile, damaged);
            using (Start())
                Assert.Equal("sesame", ProtectedStore.Get("token"));
        }

        // With the copy gone and the key file held, no key can be had. Get then returns null, and
        // the Set that follows must not replace the stored secret.
        File.Delete(KeyFile + ".last");
        using (Start(new FaultyDisk { Held = (".key", 1000) }))
        {
            Assert.Null(ProtectedStore.Get("token"));
            ProtectedStore.Set("token", "another");
        }
        using (Start())
            Assert.Equal("sesame", ProtectedStore.Get("token"));
    }

    [Fact]
    public void A_secret_that_did_not_fit_on_a_full_disk_is_stored_once_there_is_space()
    {
        var disk = new FaultyDisk { IsFull = true };
        using var host = Start(disk);
        ProtectedStore.Set("token", "sesame");
        host.Step(1);
        disk.IsFull = false;
        host.Step(11);
        // The first host is still running, so the secret must have reached the file through the
        // retry and not through the work done at its end.
        using (Start())
            Assert.Equal("sesame", ProtectedStore.Get("token"));
    }
}
