using System.Net;

namespace Hopreel.Common.Core.Content;

/// <summary>
/// Uses the system's proxy, except for addresses on this computer. The game server may run here, and a proxy could not reach it.
/// </summary>
sealed class OutwardProxy : IWebProxy
{
    /// <summary>A computer that is switched off never answers, so the limit for connecting is shorter than that for a response.</summary>
    static readonly TimeSpan connectTimeout = TimeSpan.FromSeconds(8);

    public ICredentials? Credentials
    {
        get => HttpClient.DefaultProxy.Credentials;
        set => HttpClient.DefaultProxy.Credentials = value;
    }

    public static HttpMessageHandler CreateHandler() => new SocketsHttpHandler { Proxy = new OutwardProxy(), ConnectTimeout = connectTimeout };

    public Uri? GetProxy(Uri destination) => HttpClient.DefaultProxy.GetProxy(destination);

    public bool IsBypassed(Uri host) => host.IsLoopback || HttpClient.DefaultProxy.IsBypassed(host);
}
