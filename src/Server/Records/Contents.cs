using System.Buffers.Binary;

namespace Hopreel.Server.Records;

/// <summary>
/// The pages of a SQLite file that say where each table begins. If they are damaged nothing else is found, so those of an earlier copy take
/// their place: nothing in them changes but with a new version of the tables.
/// </summary>
static class Contents
{
    const int HeaderLength = 100, PageSize = 16, CountOfPages = 28, Version = 60, Reserved = 72;

    /// <summary>The kind of page that leads to others, and where it says how many and which.</summary>
    const int Branch = 5, CountOfBranches = 3, LastBranch = 8, Branches = 12;

    /// <summary>Whether they are the same in a copy, as far as the file can still tell: see <see cref="Schema.TakeSteps"/>.</summary>
    public static bool AreSame(string copy, string file)
    {
        byte[] known = ReadHeader(copy), own = ReadHeader(file);
        return !own.AsSpan(0, PageSize).SequenceEqual(known.AsSpan(0, PageSize)) || own.AsSpan(Version..Reserved).SequenceEqual(known.AsSpan(Version..Reserved));
    }

    public static void Copy(string from, string to)
    {
        byte[] header = ReadHeader(from);
        using FileStream source = File.OpenRead(from), target = File.OpenWrite(to);
        byte[] page = new byte[Short(header, PageSize) is 1 ? 1 << 16 : Short(header, PageSize)];
        var left = new Queue<int>([0]);
        while (left.TryDequeue(out int number))
        {
            source.Position = target.Position = (long)number * page.Length;
            source.ReadExactly(page);
            int begin = number == 0 ? HeaderLength : 0;
            // SQLite counts them itself.
            if (number == 0) page.AsSpan(CountOfPages, sizeof(int)).Clear();
            target.Write(page);
            if (page[begin] != Branch) continue;
            for (int i = 0; i < Short(page, begin + CountOfBranches); i++) left.Enqueue(PageAt(Short(page, begin + Branches + 2 * i)));
            left.Enqueue(PageAt(begin + LastBranch));
        }

        int PageAt(int place) => BinaryPrimitives.ReadInt32BigEndian(page.AsSpan(place)) - 1;
    }

    static byte[] ReadHeader(string path)
    {
        byte[] header = new byte[HeaderLength];
        using var file = File.OpenRead(path);
        file.ReadAtLeast(header, header.Length, throwOnEndOfStream: false);
        return header;
    }

    static int Short(byte[] bytes, int place) => BinaryPrimitives.ReadUInt16BigEndian(bytes.AsSpan(place));
}
