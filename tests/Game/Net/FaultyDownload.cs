using System.Collections.Concurrent;

namespace Hopreel.Tests.Game.Net;

/// <summary>A connection that can interrupt or corrupt downloads of content bundles, and counts them.</summary>
sealed class FaultyDownload() : DelegatingHandler(new SocketsHttpHandler())
{
    /// <summary>Bytes of each bundle response after which the connection breaks.</summary>
    public int BreaksAfter { get; init; } = int.MaxValue;

    /// <summary>Whether bundles arrive corrupt.</summary>
    public bool Damages { get; set; }

    /// <summary>Only bundles whose names contain this can arrive corrupt.</summary>
    public string DamagedName { get; init; } = "";

    /// <summary>Number of requests for bundles.</summary>
    public int Requests { get; private set; }

    /// <summary>The last part of the path of every request, for bundles or anything else.</summary>
    public ConcurrentQueue<string> Asked { get; } = [];

    /// <summary>Bytes of bundles that the game has received.</summary>
    public long Sent { get; private set; }

    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
    {
        Asked.Enqueue(Path.GetFileName(request.RequestUri!.AbsolutePath));
        var answer = await base.SendAsync(request, cancellation);
        if (!request.RequestUri.AbsolutePath.EndsWith(".bundle"))
            return answer;
        Requests++;
        byte[] content = await answer.Content.ReadAsByteArrayAsync(cancellation);
        if (Damages && request.RequestUri.AbsolutePath.Contains(DamagedName))
            content[^100]++;
        var headers = answer.Content.Headers;
        answer.Content = new StreamContent(new BreakingStream(this, content));
        answer.Content.Headers.ContentRange = headers.ContentRange;
        return answer;
    }

    sealed class BreakingStream(FaultyDownload connection, byte[] content) : MemoryStream(content)
    {
        public override ValueTask<int> ReadAsync(Memory<byte> buffer, CancellationToken cancellation = default)
        {
            if (Position >= connection.BreaksAfter)
                throw new IOException("the connection broke");
            int count = Read(buffer.Span[..Math.Min(buffer.Length, connection.BreaksAfter)]);
            connection.Sent += count;
            return ValueTask.FromResult(count);
        }
    }
}
