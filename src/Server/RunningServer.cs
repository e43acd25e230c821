using System.Net;
using Hopreel.Server.Door;
using Hopreel.Server.Social;
using Hopreel.Server.World;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Hosting.Server;
using Microsoft.AspNetCore.Hosting.Server.Features;
using Microsoft.AspNetCore.HttpOverrides;
using Microsoft.AspNetCore.Server.Kestrel.Core;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.FileProviders;
using Microsoft.Extensions.Hosting;

namespace Hopreel.Server;

/// <summary>The game server as it runs, inside the game's own process or alone. What it answers to stands in <see cref="Paths"/>.</summary>
public sealed class RunningServer : IDisposable
{
    /// <summary>Several times the longest save.</summary>
    internal const int LargestBody = 1 << 20;

    /// <summary>Bytes a second. Whoever reads a long answer more slowly only keeps its room.</summary>
    const int SlowestReader = 4000;

    /// <summary>What comes in before anybody has asked for it.</summary>
    const int MostReadAhead = 1 << 16;

    /// <summary>Pictures and other files that games download.</summary>
    internal static string FilesFolder => Path.Combine(AppContext.BaseDirectory, "public");

    /// <summary>What the social network signs payments with, if this computer is told. Whoever reads it can pay without money: so it stands in no file of the game.</summary>
    public static string PaymentSecret => Environment.GetEnvironmentVariable("HOPREEL_PAYMENT_SECRET") ?? "";

    static readonly string[] views = [Neighbour.View, PlayerRecord.View, ClanRecord.View, Tournaments.Efforts, Tournaments.Places, .. Bell.Ropes];

    readonly WebApplication web;
    readonly Store store;
    readonly Gate gate;

    RunningServer(WebApplication web, Store store, Gate gate) => (this.web, this.store, this.gate) = (web, store, gate);

    /// <summary>The base address, which ends with "/".</summary>
    public required string Address { get; init; }

    /// <summary>Nobody has ever played here.</summary>
    public bool HasNewRecords => store.IsNew;

    /// <param name="port">0 takes a free one.</param>
    /// <param name="address">This computer only, if not said.</param>
    /// <param name="log">Hears of each fault, in one line.</param>
    /// <param name="clock">The system's, if not said. Another one lets weeks pass in a moment.</param>
    /// <param name="proxy">Whoever calls from there is believed who has called him, and how.</param>
    /// <param name="paymentSecret">What the social network signs payments with. Without it nobody can pay there.</param>
    /// <param name="shop">The address of the pages that say what its products cost: the server's own, if not said.</param>
    public static RunningServer Start(
        string databaseFile, int port = 0, IPAddress? address = null, Action<string>? log = null, TimeProvider? clock = null, IPAddress? proxy = null,
        string paymentSecret = "", Uri? shop = null)
    {
        var gate = new Gate(proxy);
        var builder = WebApplication.CreateEmptyBuilder(new());
        builder.WebHost.UseKestrelCore();
        builder.Services.AddRoutingCore().AddSingleton<IHostLifetime, HostedByCaller>().Configure<KestrelServerOptions>(options =>
        {
            options.Listen(address ?? IPAddress.Loopback, port, listen => listen.Use(serve => line => gate.Connect(line, serve)));
            options.Limits.MaxRequestBodySize = LargestBody;
            options.Limits.MaxRequestBufferSize = MostReadAhead;
            options.Limits.MinResponseDataRate = new(SlowestReader, gracePeriod: TimeSpan.FromSeconds(20));
        });
        clock ??= TimeProvider.System;
        // Where the key is missing, nobody could come in.
        _ = Signature.Of([]);
        var web = builder.Build();
        var opened = new TaskCompletionSource<Doorkeeper>(TaskCreationOptions.RunContinuationsAsynchronously);
        try
        {
            if (proxy != null) web.UseForwardedHeaders(WordsOf(proxy));
            web.UseStaticFiles(new StaticFileOptions { FileProvider = new PhysicalFileProvider(FilesFolder), ServeUnknownFileTypes = true });
            foreach (var path in Paths.All) web.MapMethods($"v2/{path.Name}", [path.Method], async context => await (await opened.Task).Answer(context, path));
            // Whoever finds his port taken leaves the records to the server that has it. Who calls before they are open waits.
            web.Start();
            var store = Store.Open(databaseFile, views, records => Chronicle.BringUpTo(records, clock.GetUtcNow()), Tell);
            opened.SetResult(new(store, gate, clock, Tell, paymentSecret, shop));
            return new(web, store, gate) { Address = web.Services.GetRequiredService<IServer>().Features.Get<IServerAddressesFeature>()!.Addresses.First() + "/" };
        }
        catch
        {
            opened.TrySetCanceled();
            Stop(web);
            gate.Dispose();
            throw;
        }

        void Tell(string fault)
        {
            try { log?.Invoke(fault); }
            // The console may be a file on a full disk.
            catch (IOException) { }
        }
    }

    public void Dispose()
    {
        store.Bell.Dispose();
        Stop(web);
        store.Dispose();
        gate.Dispose();
    }

    static void Stop(WebApplication web)
    {
        using var soon = new CancellationTokenSource(TimeSpan.FromSeconds(1));
        web.StopAsync(soon.Token).GetAwaiter().GetResult();
        ((IDisposable)web).Dispose();
    }

    static ForwardedHeadersOptions WordsOf(IPAddress proxy)
    {
        var options = new ForwardedHeadersOptions { ForwardedHeaders = ForwardedHeaders.XForwardedFor | ForwardedHeaders.XForwardedProto };
        // Otherwise everybody on this computer would be believed, too.
        options.KnownIPNetworks.Clear();
        options.KnownProxies.Clear();
        options.KnownProxies.Add(proxy);
        return options;
    }

    /// <summary>Leaves signals such as Ctrl+C to whoever started the server; the usual lifetime would take them over.</summary>
    sealed class HostedByCaller : IHostLifetime
    {
        public Task WaitForStartAsync(CancellationToken cancellation) => Task.CompletedTask;

        public Task StopAsync(CancellationToken cancellation) => Task.CompletedTask;
    }
}
