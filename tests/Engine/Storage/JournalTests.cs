using System.Text;

namespace Hopreel.Tests.Engine.Storage;

public sealed class JournalTests : FolderTest
{
    [Fact]
    public void Lines_are_read_in_order_and_exactly_once_despite_crashes_and_a_full_disk()
    {
        const int lines = 3000,
            crashes = 6;
        string data = folder;
        int added = 0,
            taken = 0;
        var random = new Random(1);
        for (int run = 1; run <= crashes; run++)
        {
            var disk = new FillingDisk();
            using var host = new Host(() => Disk.Current = disk, data);
            var journal = new Journal("lines");
            while (added < lines * run / crashes)
            {
                disk.IsFull = random.Next(10) < 3;
                journal.Add(Encoding.UTF8.GetBytes($"line {added++}"));
                if (random.Next(20) == 0)
                    host.App.Step(11);
            }
            if (run % 2 == 1)
                Take(journal, ref taken);
            disk.IsFull = false;
            host.App.Step(11);
            // Lines that the full disk refused are written together with the next one.
            journal.Add(Encoding.UTF8.GetBytes($"line {added++}"));
            // Simulates a crash: the next run gets a copy of the files as they are now, and at their end a line that was written only in part.
            string next = Path.Combine(folder, $"{run}");
            foreach (string file in Directory.GetFiles(Path.Combine(data, "lines")))
            {
                Directory.CreateDirectory(Path.Combine(next, "lines"));
                File.Copy(file, Path.Combine(next, "lines", Path.GetFileName(file)));
            }
            File.AppendAllText(Directory.GetFiles(Path.Combine(next, "lines")).MaxBy(file => int.Parse(Path.GetFileName(file)))!, "li");
            data = next;
        }
        using var last = new Host(dataFolder: data);
        var left = new Journal("lines");
        while (left.HasLines)
            Take(left, ref taken);
        Assert.Equal(added, taken);
    }

    static void Take(Journal journal, ref int taken)
    {
        foreach (var line in journal.ReadOldestPage()!)
            Assert.Equal($"line {taken++}", Encoding.UTF8.GetString(line));
        journal.RemoveReadLines();
    }

    /// <summary>A disk that can be full. While it is, it writes only the first half of a line and then fails.</summary>
    sealed class FillingDisk : Disk
    {
        public bool IsFull;

        public override FileStream Create(string path)
        {
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            return new Filling(this, path);
        }

        sealed class Filling(FillingDisk disk, string path) : FileStream(path, FileMode.Create, FileAccess.Write, FileShare.Read, bufferSize: 0)
        {
            public override void Write(ReadOnlySpan<byte> content)
            {
                if (!disk.IsFull)
                {
                    base.Write(content);
                    return;
                }
                long start = Position;
                base.Write(content[..(content.Length / 2)]);
                Position = start;
                throw new IOException("No space left on device");
            }
        }
    }
}
