using System.Net;
using Hopreel.Server.Access;
using Hopreel.Server.Simulation;
using Hopreel.Server.Social;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Hosting.Server;
using Microsoft.AspNetCore.Hosting.Server.Features;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.HttpOverrides;
using Microsoft.AspNetCore.Server.Kestrel.Core;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.FileProviders;
using Microsoft.Extensions.Hosting;

namespace Hopreel.Server;

/// <summary>A running game server, inside the game's process or in one of its own. <see cref="Endpoints"/> lists the requests that it answers.</summary>
public sealed class RunningServer : IDisposable
{
    /// <summary>The longest request body that the server accepts. Several times the size of the longest save.</summary>
    internal const int MaxBodyBytes = 1 << 20;

    /// <summary>A client that reads a response more slowly than this is disconnected, because the response takes up memory until it is read.</summary>
    const int MinResponseBytesPerSecond = 4000;

    /// <summary>Bytes of a request that are buffered before the server reads its body.</summary>
    const int MaxReadAheadBytes = 1 << 16;

    /// <summary>The folder with the files that clients download, such as content bundles.</summary>
    internal static string PublicFolder => Path.Combine(AppContext.BaseDirectory, "public");

    /// <summary>
    /// The secret key with which the social network signs payments, or "" if it is not set. It comes from an environment variable and is stored in none of the
    /// game's files, because anybody who knows it can forge payments.
    /// </summary>
    public static string PaymentSecret => Environment.GetEnvironmentVariable("HOPREEL_PAYMENT_SECRET") ?? "";

    static readonly string[] views =
    [
        Neighbour.View,
        PlayerRecord.View,
        ClanRecord.View,
        Tournaments.StandingView,
        Tournaments.PlaceView,
        ClanChat.UnopenedGiftView,
        .. Notifier.Triggers,
    ];

    readonly WebApplication web;
    readonly Store store;
    readonly RateLimits limits;

    RunningServer(WebApplication web, Store store, RateLimits limits) => (this.web, this.store, this.limits) = (web, store, limits);

    /// <summary>The base address, which ends with "/".</summary>
    public required string Address { get; init; }

    /// <summary>Whether this start has created a new database.</summary>
    public bool IsDatabaseNew => store.IsNew;

    /// <param name="port">0 for any free port.</param>
    /// <param name="address">The address to listen on. Null: only this computer can connect.</param>
    /// <param name="log">Receives every message for the operator. Each is one line, except for internal errors with their stack trace.</param>
    /// <param name="clock">Null for the system clock. Tests pass a clock of their own, to let weeks pass in a moment.</param>
    /// <param name="proxy">The address of a reverse proxy. Its headers are trusted to name the real client, and to say whether it uses HTTPS.</param>
    /// <param name="paymentSecret">See <see cref="PaymentSecret"/>. Without it, no payments are accepted.</param>
    /// <param name="shop">The address of the product pages, which tell the social network the prices. Null if they are on this server.</param>
    /// <param name="maxPlayersWithEvents">The analytics events of at most this many players are stored.</param>
    public static RunningServer Start(
        string databaseFile,
        int port = 0,
        IPAddress? address = null,
        Action<string>? log = null,
        TimeProvider? clock = null,
        IPAddress? proxy = null,
        string paymentSecret = "",
        Uri? shop = null,
        int maxPlayersWithEvents = Analytics.DefaultMaxPlayers
    )
    {
        var limits = new RateLimits(proxy, keyFile: Path.GetFullPath(databaseFile) + ".key");
        var builder = WebApplication.CreateEmptyBuilder(new());
        builder.WebHost.UseKestrelCore();
        builder
            .Services.AddRoutingCore()
            .AddSingleton<IHostLifetime, HostedByCaller>()
            .Configure<KestrelServerOptions>(options =>
            {
                options.Listen(address ?? IPAddress.Loopback, port, listen => listen.Use(next => connection => limits.ServeConnection(connection, next)));
                options.Limits.MaxRequestBodySize = MaxBodyBytes;
                options.Limits.MaxRequestBufferSize = MaxReadAheadBytes;
                options.Limits.MinResponseDataRate = new(MinResponseBytesPerSecond, gracePeriod: TimeSpan.FromSeconds(20));
            });
        clock ??= TimeProvider.System;
        // Throws if the signing key is missing, because nobody could log in without it.
        _ = Signature.Of([]);
        var web = builder.Build();
        var handler = new TaskCompletionSource<RequestHandler>(TaskCreationOptions.RunContinuationsAsynchronously);
        bool hasWarned = false;
        try
        {
            if (proxy != null)
                web.Use(WarnIfClientIsHidden).UseForwardedHeaders(HeadersFrom(proxy));
            // The folder is missing if the server was built without content bundles.
            if (Directory.Exists(PublicFolder))
                web.UseStaticFiles(new StaticFileOptions { FileProvider = new PhysicalFileProvider(PublicFolder), ServeUnknownFileTypes = true });
            foreach (var endpoint in Endpoints.All)
                web.MapMethods($"v2/{endpoint.Path}", [endpoint.Method], async context => await (await handler.Task).Answer(context, endpoint));
            // Opens the port before the database. If another server already uses the port, this server fails here, and does not touch the database. Requests
            // that arrive before the database is open wait for it.
            web.Start();
            var store = Store.Open(databaseFile, views, database => SimulatedWorld.AdvanceTo(database, clock.GetUtcNow()), TryLog);
            handler.SetResult(new(store, limits, clock, TryLog, paymentSecret, shop, maxPlayersWithEvents));
            return new(web, store, limits)
            {
                Address = web.Services.GetRequiredService<IServer>().Features.Get<IServerAddressesFeature>()!.Addresses.First() + "/",
            };
        }
        catch
        {
            handler.TrySetCanceled();
            Stop(web);
            limits.Dispose();
            throw;
        }

        // Some proxies, such as nginx, do not name the client unless they are told to. Everybody then seems to play on the proxy's computer.
        Task WarnIfClientIsHidden(HttpContext context, RequestDelegate next)
        {
            if (
                RateLimits.WithoutIPv6Mapping(context.Connection.RemoteIpAddress!).Equals(proxy)
                && !context.Request.Headers.ContainsKey(ForwardedHeadersDefaults.XForwardedForHeaderName)
                && !Interlocked.Exchange(ref hasWarned, true)
            )
                TryLog(
                    "A request from the reverse proxy's address does not say from where the player connects. If it came through the proxy, the server cannot "
                        + "stop anybody who guesses the magic words (passwords) of others. Let the proxy send the header X-Forwarded-For, with nginx: "
                        + "proxy_set_header X-Forwarded-For $remote_addr;"
                );
            return next(context);
        }

        void TryLog(string message)
        {
            try
            {
                log?.Invoke(message);
            }
            // Ignored, because the log may be redirected to a file on a full disk.
            catch (IOException) { }
        }
    }

    public void Dispose()
    {
        store.Notifier.Dispose();
        Stop(web);
        store.Dispose();
        limits.Dispose();
    }

    static void Stop(WebApplication web)
    {
        using var timeout = new CancellationTokenSource(TimeSpan.FromSeconds(1));
        web.StopAsync(timeout.Token).GetAwaiter().GetResult();
        ((IDisposable)web).Dispose();
    }

    static ForwardedHeadersOptions HeadersFrom(IPAddress proxy)
    {
        var options = new ForwardedHeadersOptions { ForwardedHeaders = ForwardedHeaders.XForwardedFor | ForwardedHeaders.XForwardedProto };
        // Trusts only the headers of the proxy. By default, those of every program on this computer would be trusted, too.
        options.KnownIPNetworks.Clear();
        options.KnownProxies.Clear();
        options.KnownProxies.Add(proxy);
        return options;
    }

    /// <summary>Leaves signals such as Ctrl+C to the program that hosts the server. The default host lifetime would handle them itself.</summary>
    sealed class HostedByCaller : IHostLifetime
    {
        public Task WaitForStartAsync(CancellationToken cancellation) => Task.CompletedTask;

        public Task StopAsync(CancellationToken cancellation) => Task.CompletedTask;
    }
}
