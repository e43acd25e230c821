using System.Net.Http.Headers;

namespace Hopreel.Game.Net.Content;

/// <summary>
/// Downloads a content bundle to the disk on a background thread, and is done in a later frame. If the connection breaks or
/// the game ends, the part received so far stays on the disk, and the next download of the same bundle resumes from there.
/// </summary>
sealed class BundleDownload : IPending, IDisposable
{
    static readonly TimeSpan timeout = TimeSpan.FromSeconds(30);

    readonly CancellationTokenSource cancelling = new();
    readonly BundleParams wanted;
    readonly string file;
    readonly HttpClient client = GameServerAPI.Client;
    long received;

    public BundleDownload(BundleParams wanted)
    {
        (this.wanted, file) = (wanted, AssetBundlesLoader.GetStoragePath(wanted));
        App.RunInBackground(
            Fetch,
            bundle => (Bundle, IsDone) = (bundle, true),
            problem =>
            {
                App.Log.Warn($"content bundle {wanted.name}: {problem.Message}");
                IsDone = true;
            }
        );
    }

    public bool IsDone { get; private set; }

    /// <summary>Null until the download is done, and after a failure.</summary>
    public AssetBundle? Bundle { get; private set; }

    /// <summary>Bytes received so far, including those of earlier attempts.</summary>
    public long Received => Volatile.Read(ref received);

    public void Dispose() => cancelling.Cancel();

    async Task<AssetBundle> Fetch()
    {
        string part = file + ".part";
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        await using (var partFile = new FileStream(part, FileMode.OpenOrCreate, FileAccess.Write, FileShare.Read))
        {
            if (partFile.Length < wanted.filesize)
                await Continue(partFile);
            if (partFile.Length < wanted.filesize)
                throw new IOException("the download ended early");
        }
        try
        {
            var bundle = new AssetBundle(await File.ReadAllBytesAsync(part));
            if (bundle.Hash != wanted.hash)
                throw new InvalidDataException("its hash differs from the one in the list of bundles");
            File.Move(part, file, overwrite: true);
            return bundle;
        }
        catch
        {
            // It is unknown which bytes are wrong, so the next attempt starts from the beginning.
            File.Delete(part);
            throw;
        }
    }

    async Task Continue(FileStream partFile)
    {
        var request = new HttpRequestMessage(HttpMethod.Get, wanted.fileName) { Headers = { Range = new RangeHeaderValue(partFile.Length, null) } };
        using var answer = await client.SendAsync(request, HttpCompletionOption.ResponseHeadersRead, cancelling.Token);
        // A server that does not support ranges sends the file from the beginning.
        partFile.Position = answer.EnsureSuccessStatusCode().Content.Headers.ContentRange?.From ?? 0;
        await using var stream = await answer.Content.ReadAsStreamAsync(cancelling.Token);
        var bytes = new byte[1 << 16];
        do
        {
            Volatile.Write(ref received, partFile.Position);
            cancelling.CancelAfter(timeout);
            int count = await stream.ReadAsync(bytes, cancelling.Token);
            if (count == 0)
                return;
            await partFile.WriteAsync(bytes.AsMemory(0, count), cancelling.Token);
        } while (partFile.Position <= wanted.filesize);
    }
}
