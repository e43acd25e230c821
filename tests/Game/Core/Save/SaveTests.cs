/*
 * Runs the cycle of saving and loading on files in a temporary folder and checks what survives
 * damage, missing files, a full disk and deletion. Most tests start a host, set a balance with
 * SetCoins, end the host, change data.json or data.json.last, and start another host on the same
 * folder. They then compare the coins and the Loss that LocalStorage reports. Both are reached
 * through static members, so a test reads the state of the host it started last.
 */
using System.Text.Json.Nodes;
using Hopreel.Game;
using Hopreel.Tests.Engine.Storage;

namespace Hopreel.Tests.Game.Core.Save;

public sealed class SaveTests : IDisposable
{
    /// <summary>
    /// The hosts of one test share this folder, which is how a save gets from one run to the next.
    /// Each test case has its own.
    /// </summary>
    readonly DirectoryInfo folder = Directory.CreateTempSubdirectory("hopreel-");

    string SaveFile => Path.Combine(folder.FullName, "data.json");

    public void Dispose() => folder.Delete(recursive: true);

    /// <summary>Starts the game in its state after the loading window: the save is read and applied.</summary>
    /// <param name="isReleased">Whether this is a release build, as players have it.</param>
    /// <param name="isComplete">False for an installation with missing files: here it lacks the cipher's settings.</param>
    /// <param name="disk">Null for an ordinary disk.</param>
    Host Start(bool isReleased = false, bool isComplete = true, Disk? disk = null) =>
        new(
            () =>
            {
                // The disk, the cipher settings and the build type have to be in place before
                // ReadAll, which depends on them. Apply comes last because it works on the data
                // just read.
                Disk.Current = disk ?? new();
                if (!isComplete)
                    ResourceManager.GetCipherSettings().initVector = "";
                ResourceManager.GetGeneralSettings().isReleaseBuild = isReleased;
                HopreelGame.Register();
                StorageController.CreateInstance(true).ReadAll();
                StorageController.Instance.data.Apply();
            },
            folder.FullName
        );

    static void SetCoins(int coins)
    {
        // This sets the balance to the given number instead of adding to it. Callers then step or
        // dispose the host before they look at the files.
        StorageController.Progress.SetHiddenCurrency(coins, SoftCurrencyType.Coins);
        StorageController.Instance.SaveAll();
    }

    [Fact]
    public void A_saved_change_survives_a_crash()
    {
        var killed = Start();
        Assert.Equal((1000, 50), (StorageController.Progress.Coins, StorageController.Progress.Carrots));
        SetCoins(77);
        // The number is larger than int.MaxValue, so the finish times have to be stored as 64-bit
        // values to come back unchanged.
        StorageController.Progress.InfinityTimedBoosterFinishTime[3] = 5_000_000_000;
        StorageController.Progress.SetHiddenCurrency(4, SoftCurrencyType.EventCup);
        StorageController.Instance.SaveAll();
        // One step lets the save reach the disk. The host is not disposed before the next one
        // starts, because an orderly end could save again and hide a loss.
        killed.Step();

        using var next = Start();
        var progress = StorageController.Progress;
        Assert.Equal((77, 50, 5_000_000_000), (progress.Coins, progress.Carrots, progress.InfinityTimedBoosterFinishTime[3]));
        Assert.Equal(4, progress.GetCurrency(SoftCurrencyType.EventCup));
        Assert.Empty(next.Errors);
        // Whatever this host writes as it closes can no longer influence the checks above.
        killed.Dispose();
    }

    [Fact]
    public void No_progress_is_lost_when_one_of_the_save_files_is_damaged()
    {
        using (Start())
            SetCoins(2);
        // The fixed seed makes each run damage the same bytes, so a failure can be repeated.
        var random = new Random(7);
        for (int i = 0; i < 60; i++)
        {
            // Every third round damages the .last file and the others data.json, while even rounds
            // cut the file short and odd ones flip a single bit. Rounds 0 to 3 thus cut .last,
            // flip a bit in data.json, cut data.json and flip a bit in .last. The start in each
            // round has to repair the file, otherwise both would soon be damaged together.
            string file = i % 3 == 0 ? SaveFile + ".last" : SaveFile;
            var (content, written) = (File.ReadAllBytes(file), File.GetLastWriteTimeUtc(file));
            if (i % 2 == 0)
                content = content[..random.Next(content.Length)];
            else
                content[random.Next(content.Length)] ^= (byte)(1 << random.Next(8));
            File.WriteAllBytes(file, content);
            // The newest file is read first, so the old time is restored. Otherwise the damaged
            // file would be the newest in each round, and the case where the intact one comes
            // first would not be tested.
            File.SetLastWriteTimeUtc(file, written);

            using var host = Start();
            Assert.Equal((2, Loss.Nothing), (StorageController.Progress.Coins, LocalStorage.Instance.Loss));
        }
        Assert.True(File.Exists(SaveFile + ".damaged-1"));
    }

    [Fact]
    public void Only_the_unreadable_values_of_a_save_are_lost()
    {
        string text;
        using (Start())
        {
            SetCoins(33);
            text = StorageController.Instance.data.ToString();
        }
        // One number becomes null and one list becomes an object, while the JSON as a whole stays
        // valid. This file is newer than .last, so it is used without those two values, which is
        // why Some is expected below and not Nothing.
        File.WriteAllText(SaveFile, text.Replace("\"Hearts\":5", "\"Hearts\":null").Replace("\"requests\":[]", "\"requests\":{}"));
        using var next = Start();
        Assert.Equal((33, Loss.Some), (StorageController.Progress.Coins, LocalStorage.Instance.Loss));
        Assert.Contains("\"Hearts\":null", File.ReadAllText(SaveFile + ".damaged-1"));
    }

    [Fact]
    public void If_all_save_files_are_damaged_the_player_starts_over_and_is_told_once()
    {
        Start().Dispose();
        // The pattern also matches data.json.last, so no intact copy is left to fall back on.
        foreach (var file in folder.GetFiles("data.json*"))
            File.WriteAllText(file.FullName, "?");
        using (Start())
            Assert.Equal(1000, StorageController.Progress.Coins);
        Assert.Equal("?", File.ReadAllText(SaveFile + ".damaged-1"));

        // The player has not been told yet, because the last run ended before the map opened.
        using (var host = GameHost.StartOnMap(folder.FullName))
        {
            // The window that tells the player about the lost save goes by this name. Accepting it
            // is what clears the recorded loss for the next start.
            Assert.True(host.IsOpen("LostConnection"));
            host.Choose("Accept");
        }
        using (Start())
            Assert.Equal(Loss.Nothing, LocalStorage.Instance.Loss);
    }

    [Fact]
    public void An_installation_with_missing_files_leaves_the_save_unchanged()
    {
        using (Start())
            SetCoins(33);
        // The end of this block also closes the game. If that wrote the fresh progress of this
        // run, the 33 coins would be gone at the next start.
        using (Start(isComplete: false))
            Assert.Equal(Loss.Unreadable, LocalStorage.Instance.Loss);
        using var next = Start();
        Assert.Equal((33, Loss.Nothing), (StorageController.Progress.Coins, LocalStorage.Instance.Loss));
    }

    [Fact]
    public void A_save_that_another_program_has_in_use_at_the_start_is_not_overwritten()
    {
        using (Start())
            SetCoins(33);
        // Without the second file nothing can stand in for data.json, so the 33 coins at the end
        // can only come from data.json itself.
        File.Delete(SaveFile + ".last");
        // The file cannot be read in this run, so the game plays on with other progress. The 5
        // coins set here must not replace the save that it could not see.
        using (Start(disk: new FaultyDisk { Held = ("data.json", 1000) }))
            SetCoins(5);
        using var next = Start();
        Assert.Equal((33, Loss.Nothing), (StorageController.Progress.Coins, LocalStorage.Instance.Loss));
    }

    [Fact]
    public void An_unencrypted_save_is_read_and_other_JSON_is_rejected()
    {
        string text;
        using (Start())
        {
            SetCoins(33);
            text = StorageController.Instance.data.ToString();
        }
        // The newest file is read first.
        File.WriteAllText(SaveFile + ".last", text);
        // This is valid JSON but not a save. It is written last and therefore tried first, so it
        // has to be rejected before the unencrypted text in .last gets its turn.
        File.WriteAllText(SaveFile, "{\"some\":\"other file\"}");
        using var next = Start();
        Assert.Equal(33, StorageController.Progress.Coins);
        Assert.True(File.Exists(SaveFile + ".damaged-1"));
    }

    [Fact]
    public void A_release_build_accepts_saves_from_before_the_first_release_but_no_hand_edited_ones()
    {
        string text,
            older;
        using (Start(isReleased: true))
        {
            SetCoins(33);
            text = StorageController.Instance.data.ToString();
            // Such a save has neither a checksum nor a history.
            var save = JsonNode.Parse(text)!;
            save["progressData"]!.AsObject().Remove("Moments");
            older = StringCipher.Encrypt(save.ToJsonString(), "7qrm41vbtkw3hpno");
        }
        File.WriteAllText(SaveFile, older);
        using (Start(isReleased: true))
            Assert.Equal((33, Loss.Nothing), (StorageController.Progress.Coins, LocalStorage.Instance.Loss));

        // Each 33 in the text is replaced, the balance among them. The edited file is the newest
        // and is tried first, so the 33 coins found afterwards come from the other file that the
        // run before has left.
        string edited = text.Replace("33", "987654");
        File.WriteAllText(SaveFile, edited);
        using (Start(isReleased: true))
            Assert.Equal(33, StorageController.Progress.Coins);
        Assert.Equal(edited, File.ReadAllText(SaveFile + ".damaged-1"));
    }

    // For example, because an earlier build was released with the wrong setting.
    [Fact]
    public void A_release_build_reads_a_save_that_the_game_itself_has_written_without_encryption()
    {
        using (Start(isReleased: true))
        {
            // The setting is changed only after the start, so it affects what this run writes. The
            // next host starts with the usual setting and still has to read the plain text.
            ResourceManager.GetGeneralSettings().DontEncryptLocalSaves = true;
            SetCoins(33);
        }
        Assert.StartsWith("{", File.ReadAllText(SaveFile));
        using var next = Start(isReleased: true);
        Assert.Equal((33, Loss.Nothing), (StorageController.Progress.Coins, LocalStorage.Instance.Loss));
    }

    // What does not count as play is lost without a question when a save from another computer replaces this one.
    [Fact]
    public void A_win_that_is_saved_with_an_automatic_change_still_counts_as_play()
    {
        using var host = Start();
        // Writing the data to JSON and reading it back gives an independent copy, so the changes
        // below do not show up in it.
        var before = FieldJson.Read<SaveUserData>($"{StorageController.Instance.data}");
        StorageController.Progress.AddCurrency(500, SoftCurrencyType.Coins);
        // The 500 coins have not been saved when the automatic change comes. Saving both together
        // must still leave one moment that the earlier copy lacks.
        StorageController.Instance.SaveAutomaticChange(static () => StorageController.Progress.AddCurrency(3, SoftCurrencyType.Keys));
        host.Step();
        Assert.Equal(1, StorageController.Progress.Moments.CountMissingIn(before.progressData.Moments));
    }

    [Fact]
    public void The_save_sent_to_game_servers_does_not_contain_the_players_IP_address()
    {
        using var host = Start();
        SetCoins(5);
        // The data is examined after a save, so anything that saving itself fills in is covered,
        // too.
        Assert.DoesNotContain(AppUtils.IPManager.GetLocalIPAddress(), $"{StorageController.Instance.data}");
    }

    [Fact]
    public void Deleting_the_save_removes_all_player_data_from_the_device()
    {
        // The unreadable file makes the first start leave a damaged copy behind, which the
        // deletion has to remove as well.
        File.WriteAllText(SaveFile, "an old damaged save");
        using (var host = Start())
        {
            SetCoins(5);
            host.Step();
            var storage = LocalStorage.Instance;
            storage.SaveGameToken("token");
            storage.SaveUserTag("somebody");
            // Another save is requested just before the deletion. Neither that request nor the
            // closing of the host may bring the files back.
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
    public void With_a_full_disk_the_game_keeps_running_warns_once_and_saves_when_there_is_space_again()
    {
        using var host = Start();
        host.Step();
        var disk = new FaultyDisk { IsFull = true };
        // The first host has written a good save on an ordinary disk. It is closed before the
        // second one works on the same folder with the full disk.
        host.Close();

        using var second = new Host(
            () =>
            {
                Disk.Current = disk;
                StorageController.CreateInstance(true).ReadAll();
            },
            folder.FullName
        );
        // If the console is redirected to a file on that disk, logging fails, too.
        App.Log.Written += (_, _, _) => disk.Write(Path.Combine(folder.FullName, "log"), [], default, flush: false);
        int warnings = 0;
        LocalStorage.Instance.SaveFailed += () => warnings++;
        // Three saves fail in a row, but only the first failure is reported. The balance in memory
        // still follows each change up to 502.
        for (int i = 0; i < 3; i++)
        {
            SetCoins(500 + i);
            second.Step();
        }
        Assert.Equal((502, 1), (StorageController.Progress.Coins, warnings));

        disk.IsFull = false;
        // No new save is requested here. The 502 coins that the third host finds must therefore
        // come from another attempt that the game makes by itself within these 11 seconds.
        second.Step(11);
        // The player is warned again if the disk fills up a second time.
        disk.IsFull = true;
        SetCoins(600);
        second.Step();
        Assert.Equal(2, warnings);
        // The 600 coins were set while the disk was full again and never reached it. Start
        // installs an ordinary disk for this host.
        using var third = Start();
        Assert.Equal(502, StorageController.Progress.Coins);
    }

    [Fact]
    public void The_save_file_can_be_decrypted_with_the_cipher_of_earlier_builds()
    {
        using var host = Start();
        host.Step();
        // Calculated separately from the pass phrase. Old files and other programs rely on this result.
        const string known = "X9MCtNFnGCwR4c2U5D4XAA==";
        // The text contains a letter outside ASCII, so a change of the text encoding would be
        // noticed as well as a change of the cipher.
        Assert.Equal(known, StringCipher.Encrypt("héllo", "7qrm41vbtkw3hpno"));
        Assert.StartsWith("{\"progressData\":{\"Hearts\":5,", StringCipher.Decrypt(File.ReadAllText(SaveFile), "7qrm41vbtkw3hpno"));
    }
}
