namespace Hopreel.Common.Core.Content;

/// <summary>A small file on its way from the web. It is done in a later frame, with its bytes or with an error.</summary>
public sealed class Download : IPending, IDisposable
{
    const int LargestFile = 8 << 20;

    /// <summary>Seconds without a byte, after which it is given up.</summary>
    const float LongestStall = 30;

    static readonly HttpClient client = new(OutwardProxy.CreateHandler()) { Timeout = Timeout.InfiniteTimeSpan };

    readonly CancellationTokenSource cancelling = new();
    int received;

    public Download(string url) =>
        App.InBackground(() => Read(url), bytes => (Bytes, IsDone) = (bytes, true), problem => (Error, IsDone) = (problem.Message, true));

    public bool IsDone { get; private set; }

    public byte[]? Bytes { get; private set; }

    public string? Error { get; private set; }

    /// <summary>Waits until it is done. A slow one may take its time, a stalled one may not.</summary>
    public IEnumerator<Wait> Arrive()
    {
        int before = -1;
        double since = 0;
        while (!IsDone)
        {
            if (Volatile.Read(ref received) is var now && now > before) (before, since) = (now, App.Clock.RealNow);
            else if (App.Clock.RealNow >= since + LongestStall) break;
            yield return Wait.Frame;
        }
    }

    /// <summary>Gives up what is still on its way.</summary>
    public void Dispose() => cancelling.Cancel();

    async Task<byte[]> Read(string url)
    {
        using var response = await client.GetAsync(url, HttpCompletionOption.ResponseHeadersRead, cancelling.Token);
        response.EnsureSuccessStatusCode();
        await using var stream = await response.Content.ReadAsStreamAsync(cancelling.Token);
        using var file = new MemoryStream();
        var part = new byte[16384];
        while (await stream.ReadAsync(part, cancelling.Token) is > 0 and var count)
        {
            file.Write(part, 0, count);
            if (file.Length > LargestFile) throw new InvalidDataException("the file is too large");
            Volatile.Write(ref received, (int)file.Length);
        }
        return file.ToArray();
    }
}
