namespace Hopreel.Common.Core.Content;

/// <summary>
/// Downloads a small file from the web. When <see cref="IsDone"/> becomes true, in a later frame, there are either the file's <see cref="Bytes"/> or an
/// <see cref="Error"/>.
/// </summary>
public sealed class Download : IPending, IDisposable
{
    const int MaxFileBytes = 8 << 20;

    /// <summary>In seconds. If no data arrives for this long, the game stops waiting for the file.</summary>
    const float MaxStallSeconds = 30;

    static readonly HttpClient client = new(OutwardProxy.CreateHandler()) { Timeout = Timeout.InfiniteTimeSpan };

    readonly CancellationTokenSource cancelling = new();
    int received;

    public Download(string url) =>
        App.RunInBackground(() => Read(url), bytes => (Bytes, IsDone) = (bytes, true), problem => (Error, IsDone) = (problem.Message, true));

    public bool IsDone { get; private set; }

    public byte[]? Bytes { get; private set; }

    public string? Error { get; private set; }

    /// <summary>Waits until the download is done or has stalled. As long as data arrives, there is no time limit.</summary>
    public IEnumerator<Wait> WaitUntilDoneOrStalled()
    {
        int before = -1;
        double since = 0;
        while (!IsDone)
        {
            int now = Volatile.Read(ref received);
            if (now > before)
                (before, since) = (now, App.Clock.RealNow);
            else if (App.Clock.RealNow >= since + MaxStallSeconds)
                break;
            yield return Wait.Frame;
        }
    }

    /// <summary>Cancels the download if it is not done.</summary>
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
            if (file.Length > MaxFileBytes)
                throw new InvalidDataException("the file is too large");
            Volatile.Write(ref received, (int)file.Length);
        }
        return file.ToArray();
    }
}
