using Hopreel.Game;
using Hopreel.Tests.Engine.Storage;

namespace Hopreel.Tests.Game.Core.Save;

public sealed class SaveTests : IDisposable
{
    readonly DirectoryInfo folder = Directory.CreateTempSubdirectory("hopreel-");

    string SaveFile => Path.Combine(folder.FullName, "data.json");

    public void Dispose() => folder.Delete(recursive: true);

    /// <summary>Starts the game as after its loading window: with its save read and applied.</summary>
    /// <param name="isReleased">In players' hands, not in those of who makes it.</param>
    /// <param name="isWhole">It has all files that it was made of.</param>
    Host Start(bool isReleased = false, bool isWhole = true) => new(() =>
    {
        if (!isWhole) ResourceManager.GetCipherSettings().initVector = "";
        ResourceManager.GetGeneralSettings().isReleaseBuild = isReleased;
        HopreelGame.Register();
        StorageController.CreateInstance(true).ReadAll();
        StorageController.Instance!.data.Apply();
    }, folder.FullName);

    static void SetCoins(int coins)
    {
        StorageController.Progress.SetHiddenCurrency(coins, SoftCurrencyType.Coins);
        StorageController.Instance!.SaveAll();
    }

    [Fact]
    public void A_saved_change_is_there_after_a_kill()
    {
        var killed = Start();
        Assert.Equal((1000, 50), (StorageController.Progress.Coins, StorageController.Progress.Carrots));
        SetCoins(77);
        StorageController.Progress.InfinityTimedBoosterFinishTime[3] = 5_000_000_000;
        StorageController.Progress.SetHiddenCurrency(4, SoftCurrencyType.EventCup);
        StorageController.Instance!.SaveAll();
        killed.Step();

        using var next = Start();
        var progress = StorageController.Progress;
        Assert.Equal((77, 50, 5_000_000_000), (progress.Coins, progress.Carrots, progress.InfinityTimedBoosterFinishTime[3]));
        Assert.Equal(4, progress.GetCurrency(SoftCurrencyType.EventCup));
        Assert.Empty(next.Errors);
        killed.Dispose();
    }

    [Fact]
    public void One_file_damaged_anywhere_costs_nothing()
    {
        using (Start()) SetCoins(2);
        var random = new Random(7);
        for (int i = 0; i < 60; i++)
        {
            string file = i % 3 == 0 ? SaveFile + ".last" : SaveFile;
            var (content, written) = (File.ReadAllBytes(file), File.GetLastWriteTimeUtc(file));
            if (i % 2 == 0) content = content[..random.Next(content.Length)];
            else content[random.Next(content.Length)] ^= (byte)(1 << random.Next(8));
            File.WriteAllBytes(file, content);
            File.SetLastWriteTimeUtc(file, written);

            using var host = Start();
            Assert.Equal((2, Loss.Nothing), (StorageController.Progress.Coins, LocalStorage.Instance.Loss));
        }
        Assert.True(File.Exists(SaveFile + ".damaged-1"));
    }

    [Fact]
    public void A_value_that_is_not_understood_costs_that_value_alone()
    {
        string text;
        using (Start())
        {
            SetCoins(33);
            text = StorageController.Instance!.data.ToString();
        }
        File.WriteAllText(SaveFile, text.Replace("\"Hearts\":5", "\"Hearts\":null").Replace("\"requests\":[]", "\"requests\":{}"));
        using var next = Start();
        Assert.Equal((33, Loss.Some), (StorageController.Progress.Coins, LocalStorage.Instance.Loss));
        Assert.Contains("\"Hearts\":null", File.ReadAllText(SaveFile + ".damaged-1"));
    }

    [Fact]
    public void Without_any_whole_file_the_player_starts_anew_and_is_told_once()
    {
        Start().Dispose();
        foreach (var file in folder.GetFiles("data.json*")) File.WriteAllText(file.FullName, "?");
        using (Start()) Assert.Equal(1000, StorageController.Progress.Coins);
        Assert.Equal("?", File.ReadAllText(SaveFile + ".damaged-1"));

        // Nobody was told in that run, which ended before the map.
        using (var host = GameHost.StartOnMap(folder.FullName))
        {
            Assert.True(host.IsOpen("LostConnection"));
            host.Choose("Accept");
        }
        using (Start()) Assert.Equal(Loss.Nothing, LocalStorage.Instance.Loss);
    }

    [Fact]
    public void A_game_whose_own_folder_is_not_whole_leaves_the_save_as_it_is()
    {
        using (Start()) SetCoins(33);
        using (Start(isWhole: false)) Assert.Equal(Loss.Unreadable, LocalStorage.Instance.Loss);
        using var next = Start();
        Assert.Equal((33, Loss.Nothing), (StorageController.Progress.Coins, LocalStorage.Instance.Loss));
    }

    [Fact]
    public void A_save_in_plain_text_is_read_and_other_JSON_is_none()
    {
        string text;
        using (Start())
        {
            SetCoins(33);
            text = StorageController.Instance!.data.ToString();
        }
        // The newest is read first.
        File.WriteAllText(SaveFile + ".last", text);
        File.WriteAllText(SaveFile, "{\"some\":\"other file\"}");
        using var next = Start();
        Assert.Equal(33, StorageController.Progress.Coins);
        Assert.True(File.Exists(SaveFile + ".damaged-1"));
    }

    [Fact]
    public void A_released_game_takes_no_save_written_by_hand_and_loses_none()
    {
        string text, older;
        using (Start(isReleased: true))
        {
            SetCoins(33);
            text = StorageController.Instance!.data.ToString();
            older = StringCipher.Encrypt(text, "7qrm41vbtkw3hpno");
        }
        // It has no checksum.
        File.WriteAllText(SaveFile, older);
        using (Start(isReleased: true)) Assert.Equal((33, Loss.Nothing), (StorageController.Progress.Coins, LocalStorage.Instance.Loss));

        string written = text.Replace("33", "987654");
        File.WriteAllText(SaveFile, written);
        using (Start(isReleased: true)) Assert.Equal(33, StorageController.Progress.Coins);
        Assert.Equal(written, File.ReadAllText(SaveFile + ".damaged-1"));
    }

    [Fact]
    public void The_save_that_game_servers_keep_does_not_tell_the_player_s_address()
    {
        using var host = Start();
        SetCoins(5);
        Assert.DoesNotContain(AppUtils.IPManager.GetLocalIPAddress(), $"{StorageController.Instance!.data}");
    }

    [Fact]
    public void Deleting_the_player_leaves_nothing_of_him_on_the_device()
    {
        File.WriteAllText(SaveFile, "an old damaged save");
        using (var host = Start())
        {
            SetCoins(5);
            host.Step();
            var storage = LocalStorage.Instance;
            storage.SaveGameToken("token");
            storage.SaveUserTag("somebody");
            SetCoins(6);
            storage.DeleteSave();
        }
        Assert.Empty(folder.GetFiles("data.json*"));
        using var next = Start();
        Assert.Equal(1000, StorageController.Progress.Coins);
        Assert.Null(LocalStorage.Instance.GetGameToken());
        Assert.Null(LocalStorage.Instance.GetUserTag());
    }

    [Fact]
    public void On_a_full_disk_the_game_goes_on_tells_it_once_and_saves_when_there_is_room()
    {
        using var host = Start();
        host.Step();
        var disk = new TroubledDisk { IsFull = true };
        host.Close();

        using var second = new Host(() =>
        {
            Disk.Current = disk;
            StorageController.CreateInstance(true).ReadAll();
        }, folder.FullName);
        // So is the console, if it is a file there.
        App.Log.Written += (_, _, _) => disk.Write(Path.Combine(folder.FullName, "log"), [], default, flush: false);
        int told = 0;
        LocalStorage.Instance.CannotSave += () => told++;
        for (int i = 0; i < 3; i++)
        {
            SetCoins(500 + i);
            second.Step();
        }
        Assert.Equal((502, 1), (StorageController.Progress.Coins, told));

        disk.IsFull = false;
        second.Step(11);
        using var third = Start();
        Assert.Equal(502, StorageController.Progress.Coins);
    }

    [Fact]
    public void The_file_is_readable_by_the_established_cipher()
    {
        using var host = Start();
        host.Step();
        // Derived by hand from the pass phrase, so that old files and other programs keep working.
        const string known = "X9MCtNFnGCwR4c2U5D4XAA==";
        Assert.Equal(known, StringCipher.Encrypt("héllo", "7qrm41vbtkw3hpno"));
        Assert.StartsWith("{\"progressData\":{\"Hearts\":5,", StringCipher.Decrypt(File.ReadAllText(SaveFile), "7qrm41vbtkw3hpno"));
    }
}
