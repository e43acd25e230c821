using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Threading.RateLimiting;
using Microsoft.AspNetCore.Connections;

namespace Hopreel.Server.Door;

/// <summary>
/// Rate limits per client address. They leave room for a whole school class behind one address, but not for somebody who creates players in bulk. This
/// computer has no limits.
/// </summary>
/// <param name="proxy">A reverse proxy. Its connections are not limited, as all of its clients share them.</param>
sealed class Gate(IPAddress? proxy) : IDisposable
{
    /// <summary>Per client address: new players per hour, and open connections.</summary>
    const int NewPlayersAnHour = 60, MostLines = 300;

    /// <summary>Social-network identities that may be tried from one address. Enough for a school, too few to guess passwords.</summary>
    const int NamesADay = 200;

    /// <summary>Analytics events that are stored from one address: enough for a class, but nobody can fill the disk with invented players.</summary>
    const int EventsADay = 20_000;

    /// <summary>
    /// How many leading bytes of an IPv6 address identify a client. The rest can be chosen freely: providers give each customer a whole range, often 256
    /// networks and sometimes 65,536.
    /// </summary>
    const int BytesOfHome = 6;

    /// <summary>Used to hash client addresses. New with each start, so that nobody can recover the addresses from the database.</summary>
    readonly byte[] key = RandomNumberGenerator.GetBytes(32);

    // Created when first needed: each of them runs a timer for as long as it exists, and a server for a single player needs none.
    readonly Lazy<PartitionedRateLimiter<IPAddress>> lines = new(static () => PartitionedRateLimiter.Create<IPAddress, IPAddress>(
        static home => RateLimitPartition.GetConcurrencyLimiter(home, static _ => new() { PermitLimit = MostLines })));
    readonly Lazy<PartitionedRateLimiter<IPAddress>> newcomers = Limit(NewPlayersAnHour, TimeSpan.FromHours(1)), names = Limit(NamesADay, TimeSpan.FromDays(1)),
        events = Limit(EventsADay, TimeSpan.FromDays(1));

    /// <summary>
    /// Serves a connection, or closes it if too many from the same address are open. Each game keeps one open to wait for news; the limit keeps a single
    /// client from using up all connections.
    /// </summary>
    public async Task Connect(ConnectionContext line, ConnectionDelegate serve)
    {
        var home = HomeOf((line.RemoteEndPoint as IPEndPoint)?.Address);
        using var place = home == null || home.Equals(HomeOf(proxy)) ? null : lines.Value.AttemptAcquire(home);
        if (place is { IsAcquired: false }) line.Abort();
        else await serve(line);
    }

    /// <summary>Counts one more new player from that address. False if the limit is reached.</summary>
    public bool Admits(IPAddress? address) => HomeOf(address) is not { } home || newcomers.Value.AttemptAcquire(home).IsAcquired;

    /// <summary>Counts one more try of a social-network identity from that address. False if the limit is reached.</summary>
    public bool HearsName(IPAddress? address) => HomeOf(address) is not { } home || names.Value.AttemptAcquire(home).IsAcquired;

    /// <summary>Counts more analytics events from that address. False if the limit is reached.</summary>
    public bool Keeps(int count, IPAddress? address) => HomeOf(address) is not { } home || events.Value.AttemptAcquire(home, count).IsAcquired;

    /// <summary>A hash that identifies the client's address in the database; "" for this computer.</summary>
    public string HouseholdOf(IPAddress? address) => HomeOf(address) is { } home ? Convert.ToHexString(HMACSHA256.HashData(key, home.GetAddressBytes())) : "";

    /// <summary>Converts an IPv4 address that is written as an IPv6 one, as servers that also listen on IPv6 report it.</summary>
    public static IPAddress AsWritten(IPAddress address) => address.IsIPv4MappedToIPv6 ? address.MapToIPv4() : address;

    public void Dispose()
    {
        foreach (var one in (Lazy<PartitionedRateLimiter<IPAddress>>[])[newcomers, names, events, lines])
            if (one.IsValueCreated) one.Value.Dispose();
    }

    static Lazy<PartitionedRateLimiter<IPAddress>> Limit(int count, TimeSpan window) => new(() => PartitionedRateLimiter.Create<IPAddress, IPAddress>(
        home => RateLimitPartition.GetSlidingWindowLimiter(home, _ => new() { PermitLimit = count, Window = window, SegmentsPerWindow = 6 })));

    // The part of the address that identifies a client. Null for this computer.
    static IPAddress? HomeOf(IPAddress? address)
    {
        if (address == null || IPAddress.IsLoopback(address = AsWritten(address))) return null;
        byte[] bytes = address.GetAddressBytes();
        if (address.AddressFamily == AddressFamily.InterNetworkV6) bytes.AsSpan(BytesOfHome).Clear();
        return new(bytes);
    }
}
