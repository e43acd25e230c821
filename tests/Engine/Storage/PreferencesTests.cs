namespace Hopreel.Tests.Engine.Storage;

public class PreferencesTests
{
    [Fact]
    public void Values_set_while_quitting_are_there_at_the_next_start()
    {
        var folder = Directory.CreateTempSubdirectory("hopreel-");
        using (new Host(dataFolder: folder.FullName))
        {
            Preferences.SetInt("a", 1);
            App.Quitting += () => Preferences.SetFloat("speed", 1.5f);
        }
        using (new Host(dataFolder: folder.FullName))
        {
            Assert.Equal((1, 1.5f, "none"), (Preferences.GetInt("a"), Preferences.GetFloat("speed"), Preferences.GetString("b", "none")));
            Preferences.DeleteAll();
            Assert.False(Preferences.HasKey("a"));
        }
        folder.Delete(recursive: true);
    }

    [Fact]
    public void Secrets_come_back_but_cannot_be_read_in_the_file_or_with_another_key()
    {
        var folder = Directory.CreateTempSubdirectory("hopreel-");
        var key = Path.Combine(folder.FullName, "protected.key");
        using (new Host(dataFolder: folder.FullName)) ProtectedStore.Set("token", "sesame");
        using (new Host(dataFolder: folder.FullName)) Assert.Equal("sesame", ProtectedStore.Get("token"));

        Assert.DoesNotContain("sesame", File.ReadAllText(Path.Combine(folder.FullName, "protected")));
        if (!OperatingSystem.IsWindows()) Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(key));

        File.Delete(key);
        using (new Host(dataFolder: folder.FullName)) Assert.Null(ProtectedStore.Get("token"));
        folder.Delete(recursive: true);
    }
}
