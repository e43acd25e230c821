using System.Net.Http.Headers;

namespace Hopreel.Game.Net.Content;

/// <summary>
/// A content bundle on its way to the disk, on another thread. It is done in a later frame. What came before the line broke, or
/// the game ended, stays there, and the next download of the same bundle goes on from it.
/// </summary>
sealed class BundleDownload : IPending, IDisposable
{
    static readonly TimeSpan patience = TimeSpan.FromSeconds(30);

    readonly CancellationTokenSource cancelling = new();
    readonly BundleParams wanted;
    readonly string file;
    readonly HttpClient client = GameServerAPI.Client;
    long received;

    public BundleDownload(BundleParams wanted)
    {
        (this.wanted, file) = (wanted, AssetBundlesLoader.FileOf(wanted));
        App.InBackground(Fetch, bundle => (Bundle, IsDone) = (bundle, true), problem =>
        {
            App.Log.Warn($"content bundle {wanted.name}: {problem.Message}");
            IsDone = true;
        });
    }

    public bool IsDone { get; private set; }

    /// <summary>Null as long as it has not come, or when something went wrong.</summary>
    public AssetBundle? Bundle { get; private set; }

    /// <summary>Bytes so far, with those of earlier times.</summary>
    public long Received => Volatile.Read(ref received);

    public void Dispose() => cancelling.Cancel();

    async Task<AssetBundle> Fetch()
    {
        string part = file + ".part";
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        await using (var kept = new FileStream(part, FileMode.OpenOrCreate, FileAccess.Write, FileShare.Read))
        {
            if (kept.Length < wanted.filesize) await Continue(kept);
            if (kept.Length < wanted.filesize) throw new IOException("it broke off");
        }
        try
        {
            var bundle = new AssetBundle(await File.ReadAllBytesAsync(part));
            if (bundle.Hash != wanted.hash) throw new InvalidDataException("it is not what the list has promised");
            File.Move(part, file, overwrite: true);
            return bundle;
        }
        catch
        {
            // Nobody knows which of its bytes are wrong.
            File.Delete(part);
            throw;
        }
    }

    async Task Continue(FileStream kept)
    {
        var request = new HttpRequestMessage(HttpMethod.Get, wanted.fileName) { Headers = { Range = new RangeHeaderValue(kept.Length, null) } };
        using var answer = await client.SendAsync(request, HttpCompletionOption.ResponseHeadersRead, cancelling.Token);
        // Who does not know parts sends it from the beginning.
        kept.Position = answer.EnsureSuccessStatusCode().Content.Headers.ContentRange?.From ?? 0;
        await using var stream = await answer.Content.ReadAsStreamAsync(cancelling.Token);
        var bytes = new byte[1 << 16];
        do
        {
            Volatile.Write(ref received, kept.Position);
            cancelling.CancelAfter(patience);
            int count = await stream.ReadAsync(bytes, cancelling.Token);
            if (count == 0) return;
            await kept.WriteAsync(bytes.AsMemory(0, count), cancelling.Token);
        }
        while (kept.Position <= wanted.filesize);
    }
}
