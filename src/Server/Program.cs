using System.Net;
using System.Net.NetworkInformation;
using System.Net.Sockets;
using System.Runtime.InteropServices;
using Hopreel.Server;
using Microsoft.AspNetCore.Connections;

string usage = $"""
    Runs the game server on its own, so that several games can use it.

      --port N      port to listen on (default: 8730)
      --address IP  address to listen on; 0.0.0.0 lets other computers connect (default: only this computer)
      --proxy IP    address of a reverse proxy, which is trusted to name the real address of each client
      --data FILE   the database (default: hopreel/server.db in this user's data folder)
      --shop URL    address of the product pages for payments in the social network (default: this server)
      --events N    store the analytics events of at most N players (default: {Analytics.DefaultMaxPlayers}; 0 for none)
      --help        show this help

    The environment variable HOPREEL_PAYMENT_SECRET is the secret with which the social network signs payments.
    Without it, the server accepts no payments.
    """;

int port = 8730;
var address = IPAddress.Loopback;
IPAddress? proxy = null;
Uri? shop = null;
int maxPlayersWithEvents = Analytics.DefaultMaxPlayers;
string data = Path.Combine(
    Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify),
    "hopreel",
    "server.db"
);
for (int i = 0; i < args.Length; i += 2)
{
    string value = args.ElementAtOrDefault(i + 1) ?? "";
    bool isValid = args[i] switch
    {
        "--port" => int.TryParse(value, out port) && port is >= 0 and <= IPEndPoint.MaxPort,
        "--address" => IPAddress.TryParse(value, out address!),
        "--proxy" => IPAddress.TryParse(value, out proxy),
        "--data" => (data = value) != "",
        "--shop" => Uri.TryCreate(value, UriKind.Absolute, out shop) && shop.Scheme is "http" or "https",
        "--events" => int.TryParse(value, out maxPlayersWithEvents) && maxPlayersWithEvents >= 0,
        _ => false,
    };
    if (isValid)
        continue;
    Console.WriteLine(usage);
    return args[i] == "--help" ? 0 : 2;
}

if (Directory.Exists(data) || Path.EndsInDirectorySeparator(data))
    data = Path.Combine(data, "server.db");

// Writes the log in the background. Otherwise, all players would have to wait while nobody reads it, for example because the operator has paused the
// terminal with Ctrl+S.
var logWriter = new TaskFactory(new ConcurrentExclusiveSchedulerPair().ExclusiveScheduler);
try
{
    if (IsUnrelatedFile(data))
        throw new CannotStart("the file is not a database. Choose another file.");
    var server = RunningServer.Start(
        data,
        port,
        address,
        Log,
        proxy: proxy,
        paymentSecret: RunningServer.PaymentSecret,
        shop: shop,
        maxPlayersWithEvents: maxPlayersWithEvents
    );
    // A signal ends the process. Closing the database then moves all changes into its file and deletes the write-ahead log. So an operator can copy
    // or replace this one file. A second signal ends the process at once.
    using var stop = new ManualResetEventSlim();
    using PosixSignalRegistration interrupted = PosixSignalRegistration.Create(PosixSignal.SIGINT, Stop),
        terminated = PosixSignalRegistration.Create(PosixSignal.SIGTERM, Stop),
        hungUp = PosixSignalRegistration.Create(PosixSignal.SIGHUP, Stop);
    Print(Console.Out, $"The game server listens at {string.Join(" and ", AddressesOf(new(server.Address)))}");
    string database = Path.GetFullPath(data);
    Print(
        Console.Out,
        // The server also creates a new database if the disk with the existing one is not mounted.
        server.IsDatabaseNew
            ? $"A new database was created in {database}. If there should be one already, check --data and that its disk is mounted."
            : $"The database is {database}"
    );
    stop.Wait();
    // Closing the database can take many minutes if another program has locked it. The process then ends without that, because the next start does the rest.
    Task.Run(server.Dispose).Wait(TimeSpan.FromSeconds(10));
    return 0;

    void Stop(PosixSignalContext signal)
    {
        signal.Cancel = !stop.IsSet;
        stop.Set();
    }
}
catch (Exception e)
{
    // Keeps only the first line, because some messages, such as that about a missing library, continue with a list of all paths that were searched.
    string problem = e.GetBaseException().Message.Split('\n')[0].TrimEnd('.');
    string explanation = e switch
    {
        CannotStart => e.Message,
        UnauthorizedAccessException => $"{problem}. Check that this user may read and write it.",
        SocketException => $"{problem}. Choose an --address that belongs to this computer.",
        IOException { InnerException: AddressInUseException } => $"{problem}. Another program uses this port. Stop it, or choose another --port.",
        IOException and not (FileNotFoundException or FileLoadException) =>
            $"{problem}. Check that its disk is connected, works, can be written to and has free space.",
        _ => $"{problem}. The server's program folder may be incomplete: build or copy it again. Or the limit for open files is too low.",
    };
    WriteToLog($"The game server cannot start with the database {data}: {explanation}");
    return 1;
}
finally
{
    // Waits until everything is written, but not for long, because nobody may be reading it.
    logWriter.StartNew(static () => { }).Wait(TimeSpan.FromSeconds(1));
}

// Whether the file contains something other than a database, and no server has ever used it. Somebody has then probably given the wrong path, so the file must
// not be changed.
static bool IsUnrelatedFile(string file)
{
    // The files that belong to a database are beside the target of a symbolic link.
    if (new FileInfo(file).LinkTarget != null)
        file = File.ResolveLinkTarget(file, returnFinalTarget: true)!.FullName;
    if (!File.Exists(file) || ((string[])[".turn", ".copy", "-wal"]).Any(ending => File.Exists(file + ending)))
        return false;
    using var content = File.OpenRead(file);
    Span<byte> start = stackalloc byte[15];
    return content.ReadAtLeast(start, start.Length, throwOnEndOfStream: false) > 0 && !start.SequenceEqual("SQLite format 3"u8);
}

// Returns the addresses to which clients can connect. A server that listens on all addresses of this computer reports only 0.0.0.0 or [::].
static IEnumerable<Uri> AddressesOf(Uri server) =>
    !IPAddress.TryParse(server.Host, out var address) || !(address.Equals(IPAddress.Any) || address.Equals(IPAddress.IPv6Any))
        ? [server]
        : NetworkInterface
            .GetAllNetworkInterfaces()
            .Where(static network => network.OperationalStatus == OperationalStatus.Up)
            .SelectMany(static network => network.GetIPProperties().UnicastAddresses)
            .Select(static known => known.Address)
            .Where(static known => known.AddressFamily == AddressFamily.InterNetwork)
            .OrderBy(IPAddress.IsLoopback)
            .Select(known => new UriBuilder(server) { Host = $"{known}" }.Uri)
            .Where(static (known, place) => place == 0 || !known.IsLoopback);

void Log(string message) => WriteToLog($"{DateTime.Now:yyyy-MM-dd HH:mm:ss} {message}");

void WriteToLog(string text) => logWriter.StartNew(() => Print(Console.Error, text));

static void Print(TextWriter console, string text)
{
    try
    {
        console.WriteLine(text);
    }
    // Ignored, because the server can also start without this output. For example, the console may be redirected to a file on a full disk.
    catch (IOException) { }
}
