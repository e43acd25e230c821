using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Threading.RateLimiting;
using Microsoft.AspNetCore.Connections;

namespace Hopreel.Server.Door;

/// <summary>A whole class may come at once, but nobody fills the fair with players whom he makes up. This computer may bring as many as it likes.</summary>
/// <param name="proxy">All who call through it share its lines.</param>
sealed class Gate(IPAddress? proxy) : IDisposable
{
    const int NewPlayersAnHour = 60, MostLines = 300;

    /// <summary>Of the social network, whoever brings them. A school has enough with that, and who tries out magic words does not.</summary>
    const int NamesADay = 200;

    /// <summary>A class does no more, and who makes up players fills no disk with what they report.</summary>
    const int EventsADay = 20_000;

    /// <summary>Whoever has IPv6 has as many addresses as he wants, which begin alike: often those of 256 networks, and some have 65536.</summary>
    const int BytesOfHome = 6;

    /// <summary>Another one with each start, so nobody reads addresses in the records.</summary>
    readonly byte[] key = RandomNumberGenerator.GetBytes(32);

    // They never rest once they are there, and a server for one player needs none.
    readonly Lazy<PartitionedRateLimiter<IPAddress>> lines = new(static () => PartitionedRateLimiter.Create<IPAddress, IPAddress>(
        static home => RateLimitPartition.GetConcurrencyLimiter(home, static _ => new() { PermitLimit = MostLines })));
    readonly Lazy<PartitionedRateLimiter<IPAddress>> newcomers = Limit(NewPlayersAnHour, TimeSpan.FromHours(1)), names = Limit(NamesADay, TimeSpan.FromDays(1)),
        events = Limit(EventsADay, TimeSpan.FromDays(1));

    /// <summary>Serves a line, or hangs up. Games keep one open to hear of news, but nobody keeps others out by holding them all.</summary>
    public async Task Connect(ConnectionContext line, ConnectionDelegate serve)
    {
        var home = HomeOf((line.RemoteEndPoint as IPEndPoint)?.Address);
        using var place = home == null || home.Equals(HomeOf(proxy)) ? null : lines.Value.AttemptAcquire(home);
        if (place is { IsAcquired: false }) line.Abort();
        else await serve(line);
    }

    /// <summary>Whether one more new player may come from that address.</summary>
    public bool Admits(IPAddress? address) => HomeOf(address) is not { } home || newcomers.Value.AttemptAcquire(home).IsAcquired;

    /// <summary>Whether one more name of the social network may be tried from there.</summary>
    public bool HearsName(IPAddress? address) => HomeOf(address) is not { } home || names.Value.AttemptAcquire(home).IsAcquired;

    /// <summary>Whether so many more events that come from there are kept.</summary>
    public bool Keeps(int count, IPAddress? address) => HomeOf(address) is not { } home || events.Value.AttemptAcquire(home, count).IsAcquired;

    /// <summary>A name for all who call from there; "" for this computer.</summary>
    public string HouseholdOf(IPAddress? address) => HomeOf(address) is { } home ? Convert.ToHexString(HMACSHA256.HashData(key, home.GetAddressBytes())) : "";

    /// <summary>A server that listens to IPv6, too, is told addresses of IPv4 in a longer form.</summary>
    public static IPAddress AsWritten(IPAddress address) => address.IsIPv4MappedToIPv6 ? address.MapToIPv4() : address;

    public void Dispose()
    {
        foreach (var one in (Lazy<PartitionedRateLimiter<IPAddress>>[])[newcomers, names, events, lines])
            if (one.IsValueCreated) one.Value.Dispose();
    }

    static Lazy<PartitionedRateLimiter<IPAddress>> Limit(int count, TimeSpan window) => new(() => PartitionedRateLimiter.Create<IPAddress, IPAddress>(
        home => RateLimitPartition.GetSlidingWindowLimiter(home, _ => new() { PermitLimit = count, Window = window, SegmentsPerWindow = 6 })));

    // Null for this computer.
    static IPAddress? HomeOf(IPAddress? address)
    {
        if (address == null || IPAddress.IsLoopback(address = AsWritten(address))) return null;
        byte[] bytes = address.GetAddressBytes();
        if (address.AddressFamily == AddressFamily.InterNetworkV6) bytes.AsSpan(BytesOfHome).Clear();
        return new(bytes);
    }
}
