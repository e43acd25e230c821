using Hopreel.Phone;

namespace Hopreel.Tests;

/// <summary>A fake device. It counts vibrations, and records the web pages that the game wants to open without opening them.</summary>
sealed class FakeDevice : IDevice
{
    public readonly List<Uri> Opened = [];

    public string Id { get; init; } = "";
    public string Model => "";
    public string OperatingSystem => "";
    public int MemoryInMegabytes => 0;
    public string Language { get; init; } = "en";
    public string Country { get; init; } = "";
    public string LocalAddress => "";
    public string AppVersion => "1.0.0";
    public string PackageName => "";
    public string Channel => "";
    public bool CanVibrate { get; init; }

    public bool Opens = true;
    public int Vibrations;

    public void Vibrate() => Vibrations++;

    public bool Open(Uri address)
    {
        Opened.Add(address);
        return Opens;
    }
}
