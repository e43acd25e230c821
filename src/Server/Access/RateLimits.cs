using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Threading.RateLimiting;
using Microsoft.AspNetCore.Connections;

namespace Hopreel.Server.Access;

/// <summary>
/// Rate limits per client address. They leave room for a whole school class behind one address, but not for somebody who creates players in bulk. Clients on
/// the server's own computer are not limited.
/// </summary>
/// <param name="proxy">The address of a reverse proxy. Its connections are not limited, because all clients behind the proxy share them.</param>
/// <param name="keyFile">The file with the key for <see cref="HashOf"/>. Created when it is first needed.</param>
sealed class RateLimits(IPAddress? proxy, string keyFile) : IDisposable
{
    /// <summary>How many players can be created from one client address per hour.</summary>
    const int MaxNewPlayersPerHour = 60;

    /// <summary>How many connections from one client address can be open at once.</summary>
    const int MaxConnections = 300;

    /// <summary>
    /// How many social-network identities that belong to nobody can be tried from one address per day. Enough for a school, but too few to guess passwords.
    /// </summary>
    const int MaxUnknownIdentitiesPerDay = 200;

    /// <summary>
    /// How many analytics events are stored from one address per day. Enough for a school class, but too few to fill the disk with the events of invented
    /// players.
    /// </summary>
    const int MaxEventsPerDay = 20_000;

    /// <summary>
    /// How many leading bytes of an IPv6 address identify a client. The rest can be chosen freely: providers give each customer a whole range, often 256
    /// networks and sometimes 65,536.
    /// </summary>
    const int ClientPrefixBytes = 6;

    const int HashKeyBytes = 32;

    /// <summary>Used to hash client addresses. Not stored in the database, so that nobody can recover the addresses from a copy of it.</summary>
    readonly Lazy<byte[]> hashKey = new(() => ReadOrCreateKey(keyFile));

    // These limiters are created when they are first needed. Each of them runs a timer for as long as it exists, and a server for a single player needs none.
    readonly Lazy<PartitionedRateLimiter<IPAddress>> connections = new(static () =>
        PartitionedRateLimiter.Create<IPAddress, IPAddress>(static client =>
            RateLimitPartition.GetConcurrencyLimiter(client, static _ => new() { PermitLimit = MaxConnections })
        )
    );
    readonly Lazy<PartitionedRateLimiter<IPAddress>> newPlayers = CreateLimiter(MaxNewPlayersPerHour, TimeSpan.FromHours(1)),
        identities = CreateLimiter(MaxUnknownIdentitiesPerDay, TimeSpan.FromDays(1)),
        events = CreateLimiter(MaxEventsPerDay, TimeSpan.FromDays(1));

    /// <summary>
    /// Serves a connection, or closes it if too many from the same address are open. Each client keeps one connection open to wait for news. The limit keeps a
    /// single address from using up all connections.
    /// </summary>
    public async Task ServeConnection(ConnectionContext connection, ConnectionDelegate next)
    {
        var client = ClientPrefixOf((connection.RemoteEndPoint as IPEndPoint)?.Address);
        using var permit = client == null || client.Equals(ClientPrefixOf(proxy)) ? null : connections.Value.AttemptAcquire(client);
        if (permit is { IsAcquired: false })
            connection.Abort();
        else
            await next(connection);
    }

    /// <summary>Counts more new players from that address. False if the limit is reached.</summary>
    public bool AllowNewPlayers(int count, IPAddress? address) =>
        ClientPrefixOf(address) is not { } client || newPlayers.Value.AttemptAcquire(client, count).IsAcquired;

    /// <summary>Counts one more try of a social-network identity from that address if it belongs to nobody. False if the limit is reached.</summary>
    public bool AllowIdentityAttempt(bool isKnown, IPAddress? address) =>
        ClientPrefixOf(address) is not { } client || identities.Value.AttemptAcquire(client, isKnown ? 0 : 1).IsAcquired;

    /// <summary>Counts one more analytics event from that address. False if the limit is reached.</summary>
    public bool AllowEvent(IPAddress? address) => ClientPrefixOf(address) is not { } client || events.Value.AttemptAcquire(client).IsAcquired;

    /// <summary>A hash that identifies the client's address in the database; "" for this computer.</summary>
    public string HashOf(IPAddress? address) =>
        ClientPrefixOf(address) is { } client ? Convert.ToHexString(HMACSHA256.HashData(hashKey.Value, client.GetAddressBytes())) : "";

    /// <summary>
    /// Converts an IPv4 address that is written as an IPv6 address, such as ::ffff:192.0.2.1. Servers that also listen on IPv6 report IPv4 clients in this
    /// form.
    /// </summary>
    public static IPAddress WithoutIPv6Mapping(IPAddress address) => address.IsIPv4MappedToIPv6 ? address.MapToIPv4() : address;

    public void Dispose()
    {
        foreach (var limiter in (Lazy<PartitionedRateLimiter<IPAddress>>[])[newPlayers, identities, events, connections])
            if (limiter.IsValueCreated)
                limiter.Value.Dispose();
    }

    static byte[] ReadOrCreateKey(string file)
    {
        byte[] key = RandomNumberGenerator.GetBytes(HashKeyBytes);
        try
        {
            PrivateFile.Create(file);
            if (File.ReadAllBytes(file) is { Length: HashKeyBytes } stored)
                return stored;
            File.WriteAllBytes(file, key);
        }
        // For example, the disk is full. Until the next start, the server then does not recognise the addresses from which its players have come before.
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { }
        return key;
    }

    static Lazy<PartitionedRateLimiter<IPAddress>> CreateLimiter(int count, TimeSpan window)
    {
        var options = new SlidingWindowRateLimiterOptions
        {
            PermitLimit = count,
            Window = window,
            SegmentsPerWindow = 6,
        };
        return new(() => PartitionedRateLimiter.Create<IPAddress, IPAddress>(client => RateLimitPartition.GetSlidingWindowLimiter(client, _ => options)));
    }

    // The part of the address that identifies a client. Null for this computer.
    static IPAddress? ClientPrefixOf(IPAddress? address)
    {
        if (address == null || IPAddress.IsLoopback(address = WithoutIPv6Mapping(address)))
            return null;
        byte[] bytes = address.GetAddressBytes();
        if (address.AddressFamily == AddressFamily.InterNetworkV6)
            bytes.AsSpan(ClientPrefixBytes).Clear();
        return new(bytes);
    }
}
