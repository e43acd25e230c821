namespace Hopreel.Tests.Engine.Storage;

/// <summary>A disk that is full, or on which another program has files in use.</summary>
sealed class FaultyDisk : Disk
{
    public bool IsFull;

    /// <summary>Files whose path ends with the name cannot be read for the given number of attempts.</summary>
    public (string Name, int Times) Held = ("", 0);

    public override byte[]? Read(string path)
    {
        if (!path.EndsWith(Held.Name) || Held.Times == 0 || !File.Exists(path))
            return base.Read(path);
        Held.Times--;
        throw new IOException("in use");
    }

    public override void Write(string path, ReadOnlySpan<byte> content, DateTime time, bool flush)
    {
        if (IsFull)
            throw new IOException("No space left on device");
        base.Write(path, content, time, flush);
    }
}
