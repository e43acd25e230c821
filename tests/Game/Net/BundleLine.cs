/*
 * Passes requests on to the server and changes only answers whose path ends in ".bundle": it can
 * alter a byte and break the body off while it is read.
 */
using System.Collections.Concurrent;

namespace Hopreel.Tests.Game.Net;

/// <summary>A line over which content bundles do not come in one piece.</summary>
sealed class BundleLine() : DelegatingHandler(new SocketsHttpHandler())
{
    /// <summary>Bytes of an answer until it breaks off.</summary>
    public int BreaksAfter { get; init; } = int.MaxValue;

    public bool Damages { get; set; }

    public int Requests { get; private set; }

    /// <summary>What was asked for, whatever it was.</summary>
    public ConcurrentQueue<string> Asked { get; } = [];

    public long Sent { get; private set; }

    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
    {
        Asked.Enqueue(Path.GetFileName(request.RequestUri!.AbsolutePath));
        var answer = await base.SendAsync(request, cancellation);
        if (!request.RequestUri.AbsolutePath.EndsWith(".bundle")) return answer;
        // Counted after the server has answered, so a request that fails on the way is not
        // included.
        Requests++;
        byte[] content = await answer.Content.ReadAsByteArrayAsync(cancellation);
        // Changes one byte and keeps the length, so only a check of the content can notice it. The
        // answer needs at least 100 bytes.
        if (Damages) content[^100]++;
        var headers = answer.Content.Headers;
        answer.Content = new StreamContent(new Wire(this, content));
        // The new content starts without the old headers. The range must be carried over, because
        // it tells which part of the file a partial answer holds.
        answer.Content.Headers.ContentRange = headers.ContentRange;
        return answer;
    }

    sealed class Wire(BundleLine line, byte[] content) : MemoryStream(content)
    {
        public override ValueTask<int> ReadAsync(Memory<byte> buffer, CancellationToken cancellation = default)
        {
            // Position starts at 0 for each answer, so a resumed download gets a new allowance.
            if (Position >= line.BreaksAfter) throw new IOException("the line broke");
            int count = Read(buffer.Span[..Math.Min(buffer.Length, line.BreaksAfter)]);
            line.Sent += count;
            return ValueTask.FromResult(count);
        }
    }
}
