/*
 * Checks that the static Preferences survive a normal end, a kill, damage and a full disk. Each
 * Host starts an app on a data folder, and values set under it are read back under a later Host on
 * the same folder or on a copy made by CopyAfterKill. Only one app is current at a time, so a test
 * that opens a second Host has to make the first current again before it goes on.
 */
namespace Hopreel.Tests.Engine.Storage;

public sealed class PreferencesTests : FolderTest
{
    string StoredFile => Path.Combine(folder, "preferences.json");

    Host Start() => new(dataFolder: folder);

    [Fact]
    public void Values_set_while_quitting_are_available_at_the_next_start()
    {
        using (Start())
        {
            Preferences.SetInt("a", 1);
            App.Quitting += () => Preferences.SetFloat("speed", 1.5f);
        }
        using (Start())
        {
            Assert.Equal((1, 1.5f, "none"), (Preferences.GetInt("a"), Preferences.GetFloat("speed"), Preferences.GetString("b", "none")));
            Preferences.DeleteAll();
            Assert.False(Preferences.HasKey("a"));
        }
        // Once all keys are deleted and the host has ended, neither the file nor its backup copy
        // may remain.
        Assert.Empty(Directory.GetFiles(folder));
    }

    [Fact]
    public void Values_set_just_before_the_game_is_minimised_or_while_it_is_survive_a_kill()
    {
        using var host = Start();
        Preferences.SetInt("level", 1);
        host.Minimise();
        Assert.Equal(1, LevelAfterKill());
        Preferences.SetInt("level", 2);
        Assert.Equal(2, LevelAfterKill());

        int LevelAfterKill()
        {
            int level;
            using (new Host(dataFolder: CopyAfterKill(folder)))
                level = Preferences.GetInt("level");
            // The host of the copy has replaced this app as the current one. Without this call,
            // the next SetInt would not reach the minimised game.
            host.App.MakeCurrent();
            return level;
        }
    }

    [Fact]
    public void Each_change_reaches_the_backup_copy_within_seconds()
    {
        using var host = Start();
        for (int level = 1; level <= 2; level++)
        {
            Preferences.SetInt("level", level);
            host.Step(6);
            // The backup is written in the background, so the folder is copied only when no task
            // is left.
            Assert.True(SpinWait.SpinUntil(() => host.App.BackgroundTasks == 0, TimeSpan.FromMinutes(1)));
            string copy = CopyAfterKill(folder);
            // Without the main file, the level can only come from the backup copy.
            File.Delete(Path.Combine(copy, "preferences.json"));
            using (new Host(dataFolder: copy))
                Assert.Equal(level, Preferences.GetInt("level"));
            host.App.MakeCurrent();
        }
    }

    [Fact]
    public void Values_are_stored_again_after_a_file_that_could_not_be_read_was_deleted()
    {
        File.WriteAllText(StoredFile, "{\"level\":1}");
        using (new Host(() => Disk.Current = new FaultyDisk { Held = (".json", 1000) }, folder))
        {
            Preferences.DeleteAll();
            Preferences.SetInt("level", 2);
        }
        using (Start())
            Assert.Equal(2, Preferences.GetInt("level"));
    }

    [Fact]
    public void A_damaged_byte_anywhere_in_the_file_does_not_change_a_value()
    {
        using (Start())
            Preferences.SetString("name", "Eve");
        var whole = File.ReadAllBytes(StoredFile);
        for (int i = 0; i < whole.Length; i++)
        {
            var damaged = whole.ToArray();
            // Flips the highest and the lowest bit, so an ASCII byte leaves the ASCII range: E
            // (0x45) becomes 0xC4.
            damaged[i] ^= 0x81;
            File.WriteAllBytes(StoredFile, damaged);
            using var host = Start();
            Assert.Equal("Eve", Preferences.GetString("name"));
        }
    }

    [Theory]
    [InlineData("{\"sound\":0,\"sound\":1,\"name\":\"\u00ff\"}")]
    [InlineData("{\"sound\":1,\"name\":{\"first\":\"Eve\"}}")]
    public void The_valid_values_of_a_partly_invalid_file_are_read(string text)
    {
        File.WriteAllText(StoredFile, text, System.Text.Encoding.Latin1);
        using var host = Start();
        Assert.Equal((1, 0), (Preferences.GetInt("sound"), Preferences.GetInt("name")));
    }

    [Fact]
    public void While_the_disk_is_full_the_file_is_tried_again_every_ten_seconds_however_often_the_game_was_minimised()
    {
        using var host = new Host(() => Disk.Current = new FaultyDisk { IsFull = true });
        Preferences.SetInt("key", 1);
        for (int i = 0; i < 5; i++)
            host.Step().Minimise().Restore();
        int failures = host.Errors.Count;
        host.Step(25);
        // Tries follow at about 10 and 20 seconds of these 25, and a third would come at 30, so
        // exactly two errors are added.
        Assert.Equal(failures + 2, host.Errors.Count);
    }
}
