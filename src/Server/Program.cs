using System.Net;
using System.Net.NetworkInformation;
using System.Net.Sockets;
using Hopreel.Server;
using Microsoft.AspNetCore.Connections;

const string Usage = """
    The game server alone, as two games on one account need it.

      --port N      listen there (8730)
      --address IP  listen to others than this computer, such as 0.0.0.0
      --proxy IP    those who call through this proxy are known by the addresses that it passes on
      --data FILE   keep the records there
      --shop URL    what is paid for in the social network has its pages there, if not at the server's own address
      --help        show this

    HOPREEL_PAYMENT_SECRET in the environment is what the social network signs payments with. Without it nobody can pay there.
    """;

int port = 8730;
var address = IPAddress.Loopback;
IPAddress? proxy = null;
Uri? shop = null;
string data = Path.Combine(
    Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify), "hopreel", "server.db");
for (int i = 0; i < args.Length; i += 2)
{
    string value = args.ElementAtOrDefault(i + 1) ?? "";
    bool known = args[i] switch
    {
        "--port" => int.TryParse(value, out port) && port is >= 0 and <= IPEndPoint.MaxPort,
        "--address" => IPAddress.TryParse(value, out address!),
        "--proxy" => IPAddress.TryParse(value, out proxy),
        "--data" => (data = value) != "",
        "--shop" => Uri.TryCreate(value, UriKind.Absolute, out shop) && shop.Scheme is "http" or "https",
        _ => false,
    };
    if (known) continue;
    Console.WriteLine(Usage);
    return args[i] == "--help" ? 0 : 2;
}

if (Directory.Exists(data)) data = Path.Combine(data, "server.db");
try
{
    if (IsNoneOfRecords(data)) throw new CannotStart("it holds something else than records. Name another file.");
    using var server = RunningServer.Start(data, port, address, Console.Error.WriteLine, proxy: proxy, paymentSecret: RunningServer.PaymentSecret, shop: shop);
    Say(Console.Out, $"The game server listens at {string.Join(" and ", AddressesOf(new(server.Address)))}");
    // A disk that is not mounted looks like a first start.
    if (server.HasNewRecords) Say(Console.Out, $"It has begun new records in {Path.GetFullPath(data)}");
    Thread.Sleep(Timeout.Infinite); // a signal ends it: what has been answered is stored
    return 0;
}
catch (Exception e)
{
    // Some go on with all places where something was looked for.
    string problem = e.GetBaseException().Message.Split('\n')[0].TrimEnd('.');
    string words = e switch
    {
        CannotStart => e.Message,
        UnauthorizedAccessException => $"{problem}. Does it belong to another user?",
        SocketException => $"{problem}. Name an --address of this computer.",
        IOException { InnerException: AddressInUseException } => $"{problem}. Another server listens there: end it, or name another --port.",
        IOException and not (FileNotFoundException or FileLoadException) => $"{problem}. Is its disk there and well, with room on it, and may it be written?",
        _ => $"{problem}. Is the server's own folder whole, and may it open enough files? Build or copy it anew.",
    };
    Say(Console.Error, $"The game server cannot start with {data}: {words}");
    return 1;
}

// A file that no server has ever had, and that is no database: whoever has named it by mistake finds it as it was.
static bool IsNoneOfRecords(string file)
{
    if (new FileInfo(file) is not { Exists: true, LinkTarget: null } || ((string[])[".turn", ".copy", "-wal"]).Any(ending => File.Exists(file + ending))) return false;
    using var content = File.OpenRead(file);
    Span<byte> start = stackalloc byte[15];
    return content.ReadAtLeast(start, start.Length, throwOnEndOfStream: false) > 0 && !start.SequenceEqual("SQLite format 3"u8);
}

// Nobody can call "all of this computer's addresses", so these are named.
static IEnumerable<Uri> AddressesOf(Uri server) => !IPAddress.TryParse(server.Host, out var address) || !(address.Equals(IPAddress.Any) || address.Equals(IPAddress.IPv6Any))
    ? [server]
    : NetworkInterface.GetAllNetworkInterfaces().Where(static line => line.OperationalStatus == OperationalStatus.Up)
        .SelectMany(static line => line.GetIPProperties().UnicastAddresses).Select(static known => known.Address)
        .Where(static known => known.AddressFamily == AddressFamily.InterNetwork)
        .OrderBy(IPAddress.IsLoopback).Select(known => new UriBuilder(server) { Host = $"{known}" }.Uri)
        .Where(static (known, place) => place == 0 || !known.IsLoopback);

static void Say(TextWriter console, string text)
{
    try { console.WriteLine(text); }
    // It may be a file on a full disk. The server needs no room to begin.
    catch (IOException) { }
}
