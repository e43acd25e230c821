using System.ComponentModel;
using System.Diagnostics;
using System.Net.NetworkInformation;
using System.Net.Sockets;
using System.Reflection;
using System.Runtime.InteropServices;
using Hopreel.Engine.Window;

namespace Hopreel.Phone;

/// <summary>Describes the desktop computer that the game runs on.</summary>
sealed class Computer : IDevice
{
    const string IdKey = "device";

    string? localAddress;

    /// <summary>A random id for each data folder. Not derived from the hardware, to protect the player's privacy.</summary>
    public string Id => ProtectedStore.Get(IdKey, static () => $"{Guid.NewGuid()}");

    public string Model => $"Computer {RuntimeInformation.OSArchitecture}";

    public string OperatingSystem => RuntimeInformation.OSDescription;

    public int MemoryInMegabytes => (int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20);

    public string Language => SystemLocale.Current.Language;

    public string Country => SystemLocale.Current.Country;

    // Cached, because it is slow to determine.
    public string LocalAddress => localAddress ??= FindLocalAddress();

    public string AppVersion { get; } = Assembly.GetEntryAssembly()?.GetName().Version is { } version ? version.ToString(3) : "1.0.0";

    public string PackageName => "hopreel";

    public string Channel => "desktop";

    public bool CanVibrate => false;

    public void Vibrate() { }

    public bool Open(Uri address)
    {
        try
        {
            // Windows does not find a file whose path has letters such as "ü" if they are encoded.
            Process.Start(new ProcessStartInfo(address.IsFile ? address.LocalPath : address.AbsoluteUri) { UseShellExecute = true })?.Dispose();
            return true;
        }
        catch (Exception e) when (e is Win32Exception or InvalidOperationException)
        {
            App.Log.Warn($"{address.Scheme} links cannot be opened here: {e.Message}");
            return false;
        }
    }

    static string FindLocalAddress()
    {
        try
        {
            return NetworkInterface
                .GetAllNetworkInterfaces()
                .Where(network => network.OperationalStatus == OperationalStatus.Up && network.NetworkInterfaceType != NetworkInterfaceType.Loopback)
                .SelectMany(network => network.GetIPProperties().UnicastAddresses)
                .FirstOrDefault(address => address.Address.AddressFamily == AddressFamily.InterNetwork)
                ?.Address.ToString()
                ?? "0.0.0.0";
        }
        catch (NetworkInformationException)
        {
            return "0.0.0.0";
        }
    }
}
