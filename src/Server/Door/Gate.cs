using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Threading.RateLimiting;

namespace Hopreel.Server.Door;

/// <summary>A whole class may come at once, but nobody fills the fair with players whom he makes up. This computer may bring as many as it likes.</summary>
sealed class Gate : IDisposable
{
    const int NewPlayersAnHour = 60, PartsOfHour = 6;

    /// <summary>Whoever has IPv6 has as many addresses as he wants, which begin alike.</summary>
    const int BytesOfHome = 8;

    /// <summary>Another one with each start, so nobody reads addresses in the records.</summary>
    readonly byte[] key = RandomNumberGenerator.GetBytes(32);

    // It never rests once it is there, and a server for one player needs none.
    readonly Lazy<PartitionedRateLimiter<IPAddress>> limiter = new(static () => PartitionedRateLimiter.Create<IPAddress, IPAddress>(
        static home => RateLimitPartition.GetSlidingWindowLimiter(
            home, static _ => new() { PermitLimit = NewPlayersAnHour, Window = TimeSpan.FromHours(1), SegmentsPerWindow = PartsOfHour })));

    /// <summary>Whether one more new player may come from that address.</summary>
    public bool Admits(IPAddress? address) => HomeOf(address) is not { } home || limiter.Value.AttemptAcquire(home).IsAcquired;

    /// <summary>A name for all who call from there; "" for this computer.</summary>
    public string HouseholdOf(IPAddress? address) => HomeOf(address) is { } home ? Convert.ToHexString(HMACSHA256.HashData(key, home.GetAddressBytes())) : "";

    public void Dispose()
    {
        if (limiter.IsValueCreated) limiter.Value.Dispose();
    }

    // Null for this computer.
    static IPAddress? HomeOf(IPAddress? address)
    {
        if (address is { IsIPv4MappedToIPv6: true }) address = address.MapToIPv4();
        if (address == null || IPAddress.IsLoopback(address)) return null;
        byte[] bytes = address.GetAddressBytes();
        if (address.AddressFamily == AddressFamily.InterNetworkV6) bytes.AsSpan(BytesOfHome).Clear();
        return new(bytes);
    }
}
