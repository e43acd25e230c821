namespace Hopreel.Phone;

/// <summary>Facts about the device, the build and where it was bought.</summary>
public interface IDevice
{
    /// <summary>Stays the same for this player's installation.</summary>
    string Id { get; }

    string Model { get; }
    string OperatingSystem { get; }
    int MemoryInMegabytes { get; }

    /// <summary>Two letters, such as "en".</summary>
    string Language { get; }

    /// <summary>Where the player lives, as far as his system knows: two letters, such as "IE", or nothing.</summary>
    string Country { get; }

    /// <summary>Its own address in the local network.</summary>
    string LocalAddress { get; }

    string AppVersion { get; }
    string PackageName { get; }

    /// <summary>The store that the game came from.</summary>
    string Channel { get; }

    /// <summary>Whether it hums in the player's hand.</summary>
    bool CanVibrate { get; }

    void Vibrate();

    /// <summary>Opens a page, a letter or a folder outside the game; false when nothing here can.</summary>
    bool Open(Uri address);
}
