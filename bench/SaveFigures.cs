/*
 * Checks first how well a save survives damage, then how long saving takes. For the damage, it
 * writes one good save, spoils its file in many places and has a new host read each spoiled
 * version. For the time, it fills the save with many entries and compares frames that save once
 * with frames that save eight times. Both parts start their hosts with the same reading step,
 * which creates the storage controller that the rest uses through its shared instance.
 */
using System.Diagnostics;
using Hopreel.Common.Core.Save;
using Hopreel.Common.Core.State;
using Hopreel.Game.Analytics;
using Hopreel.Game.Social.Mail;

namespace Hopreel.Bench;

/// <summary>Measures how long the game thread takes to save the game of a player of many months, and how many damaged saves are lost.</summary>
static class SaveFigures
{
    const int Frames = 500,
        DamagedPlaces = 500,
        Coins = 12345;

    public static IEnumerable<Figure> Measure()
    {
        // The limit is 0, so a single lost save fails the benchmark.
        yield return new($"saves lost, of {DamagedPlaces * 2} cut short or with a wrong byte", CountLost(), "", 0);
        using var host = new Host(ReadSave);
        Fill(StorageController.Instance.data);
        // These 4 × 500 frames are thrown away, so that one-time costs such as compilation do not
        // distort the first measurement, by which the second is divided.
        for (int warmUp = 0; warmUp < 4; warmUp++)
            Median(host, saves: 1);
        double one = Median(host, saves: 1),
            eight = Median(host, saves: 8);
        yield return new("frame that saves a large game", one, "ms", 2);
        yield return new("the same frame with eight saves, relative to one", eight / one, "times", 1.25);
    }

    static void ReadSave() => StorageController.CreateInstance(keepAcrossScenes: true).ReadAll();

    static int CountLost()
    {
        string folder = Directory.CreateTempSubdirectory("hopreel-save-").FullName,
            file = Path.Combine(folder, "data.json");
        using (new Host(ReadSave, folder))
        {
            // The amount serves as a marker: a save counts as lost if another number is read back.
            StorageController.Progress.SetHiddenCurrency(Coins, SoftCurrencyType.Coins);
            StorageController.Instance.SaveAll();
        }
        var whole = File.ReadAllBytes(file);
        int lost = 0;
        for (int i = 0; i < DamagedPlaces; i++)
        {
            // Spreads the places evenly over the file. With 1000 bytes, i = 3 gives place 6, and
            // the last place is 998. Place 0 makes the cut version an empty file.
            int place = whole.Length * i / DamagedPlaces;
            var changed = whole.ToArray();
            // Flipping the lowest bit guarantees that the byte differs from before.
            changed[place] ^= 1;
            foreach (var damaged in (byte[][])[changed, whole[..place]])
            {
                File.WriteAllBytes(file, damaged);
                // Only the data file is overwritten between the tries. Anything else in the folder
                // stays there for the next host.
                using var host = new Host(ReadSave, folder);
                if (StorageController.Progress.Coins != Coins)
                    lost++;
            }
        }
        Directory.Delete(folder, recursive: true);
        return lost;
    }

    static double Median(Host host, int saves)
    {
        var times = new double[Frames];
        for (int i = 0; i < Frames; i++)
        {
            var watch = Stopwatch.StartNew();
            // The time covers the save calls and the update after them, so it shows what the game
            // thread spends on the whole frame.
            for (int save = 0; save < saves; save++)
                StorageController.Instance.SaveAll();
            host.Step();
            times[i] = watch.Elapsed.TotalMilliseconds;
        }
        Array.Sort(times);
        return times[Frames / 2];
    }

    static void Fill(SaveUserData save)
    {
        for (int i = 0; i < 200; i++)
        {
            save.Part<RequestData>()
                .requests.Add(
                    new()
                    {
                        FacebookID = "1234567890123456",
                        FristName = "Somebody",
                        PictureUrl = "https://example.com/pictures/1234567890123456.png",
                        pack = "CommonReward",
                        UserTag = "abcdefgh",
                        GameName = "Somebody's nick",
                    }
                );
            save.Part<MailData>().mails.Add($"mail {i}");
            save.Part<AdjustData>().events.Add($"milestone {i}");
        }
    }
}
