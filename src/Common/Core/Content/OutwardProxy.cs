using System.Net;

namespace Hopreel.Common.Core.Content;

/// <summary>The system's proxy, but not for this computer: none leads here, and the game server may be here.</summary>
sealed class OutwardProxy : IWebProxy
{
    /// <summary>A computer that is off says nothing. Whoever waits for it should not wait as long as for an answer.</summary>
    static readonly TimeSpan patience = TimeSpan.FromSeconds(8);

    public ICredentials? Credentials
    {
        get => HttpClient.DefaultProxy.Credentials;
        set => HttpClient.DefaultProxy.Credentials = value;
    }

    public static HttpMessageHandler CreateHandler() => new SocketsHttpHandler { Proxy = new OutwardProxy(), ConnectTimeout = patience };

    public Uri? GetProxy(Uri destination) => HttpClient.DefaultProxy.GetProxy(destination);

    public bool IsBypassed(Uri host) => host.IsLoopback || HttpClient.DefaultProxy.IsBypassed(host);
}
