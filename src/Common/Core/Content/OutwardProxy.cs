using System.Net;

namespace Hopreel.Common.Core.Content;

/// <summary>
/// Uses the system's proxy, except for addresses on this computer. The game server may run on this computer, where a proxy could not reach it.
/// </summary>
sealed class OutwardProxy : IWebProxy
{
    /// <summary>The time limit for connecting. It is shorter than the limit for a response, because a computer that is switched off never responds.</summary>
    static readonly TimeSpan connectTimeout = TimeSpan.FromSeconds(8);

    /// <summary>
    /// How many connections to the same server are open at once. Further requests wait. Game servers refuse an address from which too many are open, and a
    /// whole school class may share one.
    /// </summary>
    const int MaxConnections = 6;

    public ICredentials? Credentials
    {
        get => HttpClient.DefaultProxy.Credentials;
        set => HttpClient.DefaultProxy.Credentials = value;
    }

    public static HttpMessageHandler CreateHandler() =>
        new SocketsHttpHandler
        {
            Proxy = new OutwardProxy(),
            ConnectTimeout = connectTimeout,
            MaxConnectionsPerServer = MaxConnections,
        };

    public Uri? GetProxy(Uri destination) => HttpClient.DefaultProxy.GetProxy(destination);

    public bool IsBypassed(Uri host) => host.IsLoopback || HttpClient.DefaultProxy.IsBypassed(host);
}
