using System.Net;
using Hopreel.Server;
using Microsoft.Data.Sqlite;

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

try
{
    using var server = RunningServer.Start(data, port, address, Console.Error.WriteLine, proxy: proxy, paymentSecret: RunningServer.PaymentSecret, shop: shop);
    Say(Console.Out, $"The game server listens at {server.Address}");
    // A disk that is not mounted looks like a first start.
    if (server.HasNewRecords) Say(Console.Out, $"It has begun new records in {Path.GetFullPath(data)}");
    Thread.Sleep(Timeout.Infinite); // a signal ends it: what has been answered is stored
    return 0;
}
catch (Exception e)
{
    string advice = e switch
    {
        SqliteException => " Is its disk well, with room on it, and may it be written?",
        UnauthorizedAccessException => " Does it belong to another user?",
        TypeInitializationException or NotSupportedException => " Is the server's own folder whole? Build or copy it anew.",
        _ => "",
    };
    string problem = e is TypeInitializationException ? e.GetBaseException().Message : e.Message;
    Say(Console.Error, $"The game server cannot start with {data}: {problem}{advice}");
    return 1;
}

static void Say(TextWriter console, string text)
{
    try { console.WriteLine(text); }
    // It may be a file on a full disk. The server needs no room to begin.
    catch (IOException) { }
}
