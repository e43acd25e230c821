namespace Hopreel.Phone;

/// <summary>Facts about the device, about the build and about the store that it came from.</summary>
public interface IDevice
{
    /// <summary>Identifies this installation of the game. Changes only when the player has all their data deleted.</summary>
    string Id { get; }

    string Model { get; }
    string OperatingSystem { get; }
    int MemoryInMegabytes { get; }

    /// <summary>The system's language: two letters, such as "en".</summary>
    string Language { get; }

    /// <summary>The player's country according to the system's settings: two letters, such as "IE", or empty.</summary>
    string Country { get; }

    /// <summary>The device's IP address in the local network.</summary>
    string LocalAddress { get; }

    string AppVersion { get; }
    string PackageName { get; }

    /// <summary>The store that the game came from.</summary>
    string Channel { get; }

    bool CanVibrate { get; }

    void Vibrate();

    /// <summary>Opens a web page, an e-mail or a folder outside the game. Returns false if no program can open it.</summary>
    bool Open(Uri address);
}
